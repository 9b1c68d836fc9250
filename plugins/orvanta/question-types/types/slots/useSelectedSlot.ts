import { useState } from 'react'
import type { BuilderProps } from '../../registry/parts.ts'

/** The slot whose options show. When a question is refused, it is the first one with a fault. */
export function useSelectedSlot({ faults }: BuilderProps) {
  const [selected, select] = useState<number | undefined>(0)
  const faulty = faults.flatMap(({ row }) => row ?? [])
  const [hadFaults, setHadFaults] = useState(false)
  if (hadFaults !== faulty.length > 0) {
    setHadFaults(!hadFaults)
    if (!hadFaults && !faulty.includes(selected ?? -1)) select(faulty[0])
  }
  return { selected, select, faulty }
}
