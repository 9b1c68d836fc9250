import { type RefObject, useLayoutEffect, useState } from 'react'
import { debounce } from '#foundation/events/debounce.ts'
import type { Size } from '#foundation/utils/geometry.ts'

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
  useLayoutEffect(() => {
    let isMounted = true
    const measure = () => {
      if (!isMounted) return
      const { width = 0, height = 0 } = element.current?.getBoundingClientRect() ?? {}
      const next = fitInto({ width, height })
      setSize((known) => (known.width === next.width && known.height === next.height ? known : next))
    }
    measure()
    const measureLater = debounce(measure, 250)
    window.addEventListener('resize', measureLater)
    return () => {
      isMounted = false
      window.removeEventListener('resize', measureLater)
    }
  }, [element, fitInto])
  return size
}
