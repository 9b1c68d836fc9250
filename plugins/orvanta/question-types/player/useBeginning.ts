import { type RefObject, useEffect, useRef } from 'react'
import { openField } from '#ui-kit/focus/FocusPlace.ts'

/** For what takes the place of a question: it begins at its top, for eyes and for screen readers. */
export function useBeginning<Holder extends HTMLElement>(): RefObject<Holder | null> {
  const holder = useRef<Holder>(null)
  useEffect(() => {
    holder.current?.parentElement?.scrollTo(0, 0)
    // When time is up, a student may be writing notes beside it.
    if (!openField()) holder.current?.focus({ preventScroll: true })
  }, [])
  return holder
}
