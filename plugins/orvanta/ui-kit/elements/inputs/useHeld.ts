import { useEffect, useEffectEvent } from 'react'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'

/** They end the typing in a field without leaving it. At Escape, the form around it has to know what it would lose. */
export const ENDING_KEYS = ['Enter', 'Escape']

/** For a field that tells what was typed once it is left: who leaves the page leaves it too, so that its form still asks. */
export function useHeld(isHeld: boolean, settle: () => void): void {
  const settleFirst = useEffectEvent(settle)
  useEffect(() => {
    if (!isHeld) return
    return guardLeaving(
      () => true,
      async () => {
        settleFirst()
        return true
      },
    )
  }, [isHeld])
}
