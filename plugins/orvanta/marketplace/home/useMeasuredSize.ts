import { type RefObject, useLayoutEffect, useState } from 'react'
import { debounce } from '#foundation/events/debounce.ts'

interface Size {
  width: number
  height: number
}

/** The size of an element in pixels: before the first drawing what is given, then as it is, also after the window changed. */
export function useMeasuredSize(element: RefObject<Element | null>, initial: Size): Size {
  const [size, setSize] = useState(initial)
  useLayoutEffect(() => {
    let isMounted = true
    const measure = () => {
      if (!isMounted) return
      const { width = 0, height = 0 } = element.current?.getBoundingClientRect() ?? {}
      setSize((known) => (known.width === width && known.height === height ? known : { width, height }))
    }
    measure()
    const measureLater = debounce(measure, 250)
    window.addEventListener('resize', measureLater)
    return () => {
      isMounted = false
      window.removeEventListener('resize', measureLater)
    }
  }, [element])
  return size
}
