import { type RefObject, useEffect, useState } from 'react'
import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'

type Report = (isInView: boolean) => void

const reports = new WeakMap<Element, Report>()
let observer: IntersectionObserver | undefined

/**
 * Whether any part of an element is on the screen and not scrolled out of its container. Paper shows everything.
 * With `stay`, it is asked no more once it has been.
 */
export function useInView(element: RefObject<Element | null>, stay = false): boolean {
  const [isInView, setInView] = useState(() => window.name === PRINT_FRAME)
  useEffect(() => {
    const target = element.current
    if (!target || window.name === PRINT_FRAME) return
    // Lists have thousands of rows: one observer serves them all.
    observer ??= new IntersectionObserver((entries) => {
      for (const { target, isIntersecting } of entries) reports.get(target)?.(isIntersecting)
    })
    const shared = observer
    reports.set(target, (isInView) => {
      if (stay && isInView) shared.unobserve(target)
      // What comes and goes at once is told twice, and the second word mustn't take back the first.
      setInView((was) => isInView || (stay && was))
    })
    shared.observe(target)
    return () => shared.unobserve(target)
  }, [element, stay])
  return isInView
}
