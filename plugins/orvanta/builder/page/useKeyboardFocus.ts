import { type RefObject, useEffect, useRef } from 'react'

/** Who opens a panel by keyboard is in it at once, and back where they were once it has gone. */
export function useKeyboardFocus(shown: string | false | undefined): RefObject<HTMLElement | null> {
  const column = useRef<HTMLElement>(null)
  useEffect(() => {
    const opener = document.activeElement
    if (!shown || !(opener instanceof HTMLElement) || !opener.matches('button:focus-visible')) return
    column.current?.focus()
    return () => {
      // A press elsewhere has taken the focus already.
      if (document.activeElement === document.body || column.current?.contains(document.activeElement)) opener.focus()
    }
  }, [shown])
  return column
}
