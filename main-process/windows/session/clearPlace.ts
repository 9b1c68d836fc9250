import type { Point, Rect, Size } from '#host/types.ts'

const STEP = 10

/**
 * Where the strip covers none of these places: the wanted one, else the nearest along the screen's upper or lower edge.
 * Where all of them cover something, it is the one that covers least.
 */
export function clearPlace(strip: Size, wanted: Point, taken: Rect[], area: Rect): Point {
  const right = area.x + area.width - strip.width
  const bottom = area.y + area.height - strip.height
  const columns = Array.from({ length: Math.floor(area.width / STEP) }, (_, index) => area.x + index * STEP)
  const places = [area.y, bottom].flatMap((y) =>
    [...columns.filter((x) => x < right), right].map((x) => ({ x, y, way: Math.hypot(x - wanted.x, y - wanted.y) })),
  )
  const [best = wanted] = [{ ...wanted, way: 0 }, ...places]
    .map((place) => ({ ...place, covered: coveredBy({ ...strip, ...place }, taken) }))
    .sort((one, other) => one.covered - other.covered || one.way - other.way)
  return { x: best.x, y: best.y }
}

/** How much of these places lies below the strip: the sum of their hidden shares, so that a small button counts as much as a large tile. */
export function coveredBy(strip: Rect, taken: Rect[]): number {
  const shared = (from: number, size: number, otherFrom: number, otherSize: number) =>
    Math.max(0, Math.min(from + size, otherFrom + otherSize) - Math.max(from, otherFrom))
  return taken.reduce(
    (sum, { x, y, width, height }) =>
      sum + (shared(strip.x, strip.width, x, width) * shared(strip.y, strip.height, y, height)) / (width * height),
    0,
  )
}
