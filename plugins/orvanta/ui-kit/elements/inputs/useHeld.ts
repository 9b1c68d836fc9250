import { observable, runInAction } from 'mobx'
import { useEffect, useEffectEvent } from 'react'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'

/** They end the typing in a field without leaving it. At Escape, the form around it has to know what it would lose. */
export const ENDING_KEYS = ['Enter', 'Escape']

const heldFields = observable.box(0)
const count = (by: number) => runInAction(() => heldFields.set(heldFields.get() + by))

/** Somebody is typing in a field that hasn't told its value yet, so its page can't say that all is saved. */
export const isFieldHeld = (): boolean => heldFields.get() > 0

/** For a field that tells what was typed once it is left: who leaves the page leaves it too, so that its form still asks. */
export function useHeld(isHeld: boolean, settle: () => void): void {
  const settleFirst = useEffectEvent(settle)
  useEffect(() => {
    if (!isHeld) return
    count(1)
    const stopGuarding = guardLeaving(
      () => true,
      async () => {
        settleFirst()
        return true
      },
    )
    return () => {
      count(-1)
      stopGuarding()
    }
  }, [isHeld])
}
