import type { Display, Point, Rect } from './types.ts'
import { displayOf } from './windowRules.ts'

/** What lies on the display, in real pixels. */
export function toPixels({ x, y, width, height }: Rect, { bounds, scaleFactor: scale, corner }: Display): Rect {
  const { x: left, y: top } = corner ?? { x: bounds.x * scale, y: bounds.y * scale }
  return {
    x: left + (x - bounds.x) * scale,
    y: top + (y - bounds.y) * scale,
    width: width * scale,
    height: height * scale,
  }
}

/** The way back, by the display that shows the most of these pixels, else the first. */
export function fromPixels(pixels: Rect, displays: readonly Display[]): Rect {
  const inPixels = displays.map((display) => ({ ...display, bounds: toPixels(display.bounds, display) }))
  const { id, bounds: shown, scaleFactor } = displayOf(pixels, inPixels) ?? inPixels[0]!
  const { bounds } = displays.find((display) => display.id === id)!
  return {
    x: bounds.x + (pixels.x - shown.x) / scaleFactor,
    y: bounds.y + (pixels.y - shown.y) / scaleFactor,
    width: pixels.width / scaleFactor,
    height: pixels.height / scaleFactor,
  }
}

/**
 * Finds each display among the system's, which are given in real pixels, by its size. Of several alike the one further
 * left or above is so in both. The first begins both.
 */
export function withCorners(displays: readonly Display[], inPixels: readonly Rect[]): Display[] {
  const left = inPixels.toSorted(byPlace)
  const corners = new Map<Display, Point>()
  const [first, ...others] = displays
  for (const display of [first!, ...others.toSorted((a, b) => byPlace(a.bounds, b.bounds))]) {
    const { width, height } = toPixels(display.bounds, display)
    // The browser counts in whole places, each of which may be several pixels.
    const isAlike = (one: number, other: number) => Math.abs(one - other) <= display.scaleFactor
    const at = left.findIndex(
      (place) =>
        isAlike(place.width, width) &&
        isAlike(place.height, height) &&
        (place.x === 0 && place.y === 0) === (display === first),
    )
    if (at < 0) continue
    const [{ x, y }] = left.splice(at, 1) as [Rect]
    corners.set(display, { x, y })
  }
  return displays.map((display) => ({ ...display, corner: corners.get(display) }))
}

const byPlace = (a: Rect, b: Rect) => a.x - b.x || a.y - b.y
