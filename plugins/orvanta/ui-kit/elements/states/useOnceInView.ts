import { type RefObject, useState } from 'react'
import { useInView } from './useInView.ts'
import { useIsPrinted } from './useIsPrinted.ts'

/**
 * Whether what belongs in a place is to be drawn there: once it has come into view, is printed, or was wanted `atOnce`. From
 * then on it stays.
 */
export function useOnceInView(place: RefObject<Element | null>, atOnce = false): boolean {
  const [isKept, setKept] = useState(atOnce)
  if (atOnce && !isKept) setKept(true)
  const isInView = useInView(place, true)
  const isPrinted = useIsPrinted()
  return isKept || isInView || isPrinted
}
