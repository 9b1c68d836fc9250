import { type RefObject, useEffect, useRef } from 'react'
import { focused } from '#ui-kit/focus/FocusPlace.ts'

/** Who sends by keyboard writes on in the empty field of the next round, and hears by it that the text has gone. */
export function useNextField(round: number): { holder: RefObject<HTMLDivElement | null>; noteSender: () => void } {
  const holder = useRef<HTMLDivElement>(null)
  const isByKeyboard = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each round has a field of its own
  useEffect(() => {
    const place = focused()
    // The school may have taken its time, and the sender is elsewhere by now.
    const isHere = !place || holder.current?.contains(place)
    if (isByKeyboard.current && isHere) holder.current?.querySelector<HTMLElement>('[role="textbox"]')?.focus()
    isByKeyboard.current = false
  }, [round])
  const noteSender = () => {
    isByKeyboard.current = document.activeElement?.matches('button:focus-visible') ?? false
  }
  return { holder, noteSender }
}
