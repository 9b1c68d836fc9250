import type { Point, Rect, Size } from '#host/types.ts'

const STEP = 10
/** Between the edges there are many more places. */
const LONG_STEP = 40

/** From so much of a hidden button on the strip rather leaves the screen's edge. */
const HALF_A_BUTTON = 0.5

/**
 * Where the strip covers none of these places: the wanted one, else the nearest along the screen's upper or lower edge.
 * Where all of them cover something, it is the one that covers least; it lies between the edges only where bars are full.
 */
export function clearPlace(strip: Size, wanted: Point, taken: Rect[], area: Rect): Point {
  const right = area.x + area.width - strip.width
  const bottom = area.y + area.height - strip.height
  const findBest = (rows: number[], step: number) => {
    const columns = [...steps(area.x, right, step), right]
    const places = rows.flatMap((y) => columns.map((x) => ({ x, y })))
    return [wanted, ...places]
      .map(({ x, y }) => ({ x, y, covered: coveredBy({ ...strip, x, y }, taken) }))
      .reduce((best, place) => (compare(place, best) < 0 ? place : best))
  }
  const compare = (one: Point & { covered: number }, other: Point & { covered: number }) =>
    one.covered - other.covered || distance(one, wanted) - distance(other, wanted)

  const atEdge = findBest([area.y, bottom], STEP)
  const isGood = atEdge.covered < HALF_A_BUTTON
  const { x, y } = isGood ? atEdge : findBest([...steps(area.y, bottom, LONG_STEP), bottom], LONG_STEP)
  return { x, y }
}

const steps = (from: number, to: number, step: number) =>
  Array.from({ length: Math.max(0, Math.ceil((to - from) / step)) }, (_, index) => from + index * step)

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)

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
