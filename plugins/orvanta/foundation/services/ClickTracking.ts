/*
 * Keeps the function that ends the tracking, so that a second start adds nothing and a stop
 * without a start does nothing.
 */
import { trackClicks } from './trackClicks.ts'

let stop: (() => void) | undefined

/** Whether the page's clicks are counted. */
export const ClickTracking = {
  start(): void {
    stop ??= trackClicks()
  },

  toggle(isOn = true): void {
    if (isOn) {
      this.start()
    } else {
      stop?.()
      stop = undefined
    }
  },
}
