import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { Bounds } from '../model/grid.ts'

/** The class session's strip with a poll on it, which lies in an upper corner of the whiteboard. In pixels of the screen. */
const STRIP = { width: 300, height: 258 }
/** From the edges of the bars' bubble to the number on the highest, and to that on the last. */
const TO_NUMBER = { top: 34, side: 85 }

/** What has to be in sight for the strip to cover no number on a poll's bars, which are drawn at such a scale until then. */
export function besideStrip(bars: Bounds, middle: Point, screen: Size, scale: number): Bounds {
  const numbersTop = screen.height / 2 + (bars.top + TO_NUMBER.top - middle.y) * scale
  const free = screen.width / 2 - STRIP.width
  if (numbersTop >= STRIP.height || free <= 0) return bars
  const reach = ((bars.right - middle.x - TO_NUMBER.side) * screen.width) / 2 / free
  return { ...bars, left: Math.min(bars.left, middle.x - reach), right: Math.max(bars.right, middle.x + reach) }
}
