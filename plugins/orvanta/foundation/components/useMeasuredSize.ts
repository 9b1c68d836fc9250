import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { debounce } from '../events/debounce.ts'
import type { Size } from '../utils/geometry.ts'

/**
 * The size that `fitInto` finds for what stands in an element: before the first drawing for the room that is given, then for
 * the element's own, also after the window changed. The component is only drawn again when it comes out differently.
 */
export function useMeasuredSize(
  element: RefObject<Element | null>,
  initial: Size,
  fitInto: (room: Size) => Size,
): Size {
  const [size, setSize] = useState(() => fitInto(initial))
  const known = useRef(size)
  useLayoutEffect(() => {
    const measure = (draw: (change: () => void) => void) => {
      const { width = 0, height = 0 } = element.current?.getBoundingClientRect() ?? {}
      const next = fitInto({ width, height })
      if (known.current.width === next.width && known.current.height === next.height) return
      known.current = next
      draw(() => setSize(next))
    }
    const measureLater = debounce(() => measure((change) => change()), 250)
    let isMeasured = false
    // It tells the first size when the browser has laid out the page anyway, and still before that is painted.
    const observer = new ResizeObserver(() => {
      if (isMeasured) return measureLater()
      isMeasured = true
      measure(flushSync)
    })
    if (element.current) observer.observe(element.current)
    return () => observer.disconnect()
  }, [element, fitInto])
  return size
}
