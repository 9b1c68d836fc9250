import { type RefObject, useEffect, useRef } from 'react'
import { createPointerEvents, isPrimaryPress, type PointerRecord } from './createPointerEvents.ts'

/** Has an element take all presses for itself: a finger on it neither scrolls nor comes again as the mouse. */
export function useSurfacePresses(surface: RefObject<Element | null>, onPress: (press: PointerRecord) => void): void {
  const latest = useRef(onPress)
  latest.current = onPress
  useEffect(() => {
    const listening = new AbortController()
    const onPointerDown = (press: PointerRecord) => isPrimaryPress(press.event) && latest.current(press)
    for (const [type, handler] of Object.entries(
      createPointerEvents({ onPointerDown, dom: true, preventDefault: true }),
    )) {
      surface.current?.addEventListener(type, handler, { passive: false, signal: listening.signal })
    }
    return () => listening.abort()
  }, [surface])
}
