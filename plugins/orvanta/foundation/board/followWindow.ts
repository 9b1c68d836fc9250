import { debounce } from '../events/debounce.ts'
import type { Size } from '../utils/geometry.ts'

/** While a window is drawn larger, its size changes all the time. */
const PAUSE = 100

/** Where the page lies on the screen. */
export const windowPlace = { left: 0, top: 0 }

/** Keeps `windowPlace`, and tells when the page has moved on the screen or has another size. */
export function followWindow(onChange: () => void): void {
  const report = debounce(onChange, PAUSE)
  const { screenX, screenY, outerWidth, outerHeight } = window
  const { width, height } = readPageSize()
  // A guess that holds for most windows: the browser's bars are above the page. Pointers tell it exactly.
  const border = (outerWidth - width) / 2
  Object.assign(windowPlace, { left: screenX + border, top: screenY + outerHeight - height - border })
  window.addEventListener('resize', () => report())
  window.addEventListener(
    'pointermove',
    (event) => {
      const left = event.screenX - event.clientX
      const top = event.screenY - event.clientY
      // Less is rounding.
      if (Math.max(Math.abs(left - windowPlace.left), Math.abs(top - windowPlace.top)) <= 1) return
      Object.assign(windowPlace, { left, top })
      report()
    },
    { capture: true, passive: true },
  )
}

export function readPageSize(): Size {
  const { documentElement: root, body } = document
  return {
    width: window.innerWidth || root.clientWidth || body.clientWidth,
    height: window.innerHeight || root.clientHeight || body.clientHeight,
  }
}
