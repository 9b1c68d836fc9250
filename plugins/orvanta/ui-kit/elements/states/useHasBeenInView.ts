import { type RefObject, useLayoutEffect, useState } from 'react'

/** Whether the element has been in the visible part of its scroll container; once true, it stays so. */
export function useHasBeenInView(element: RefObject<Element | null>, container: Element | null | undefined): boolean {
  const [hasBeenInView, setHasBeenInView] = useState(false)
  useLayoutEffect(() => {
    if (!container || hasBeenInView) return
    const test = () => {
      if (element.current && isInView(element.current, container)) setHasBeenInView(true)
    }
    test()
    container.addEventListener('scroll', test, { passive: true })
    return () => container.removeEventListener('scroll', test)
  }, [element, container, hasBeenInView])
  return hasBeenInView
}

function isInView(element: Element, container: Element): boolean {
  const box = element.getBoundingClientRect()
  const frame = container.getBoundingClientRect()
  return box.top <= frame.bottom && box.bottom >= frame.top
}
