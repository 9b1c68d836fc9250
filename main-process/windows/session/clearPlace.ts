import type { Point, Rect, Size } from '#host/types.ts'

const STEP = 20

/** What makes a place worse, in pixels of a longer way from the wanted one. */
const COSTS = {
  /** Something of the wheel is hidden, which nothing outweighs. */
  wheel: 1_000_000,
  /** A whole button is hidden. */
  button: 20_000,
  /** The strip hangs between the screen's upper and lower edge. */
  awayFromEdge: 400,
  /** All of the strip lies on the card that is shown or worked on. */
  card: 500,
}

export interface Taken {
  wheel: Rect[]
  /** What is read first and pressed in the window in front, whether it can be pressed at the moment or not. */
  buttons: Rect[]
  card?: Rect
}

/**
 * The wanted place, if the strip covers nothing there; else one near it, rather on the same side and at the screen's upper
 * or lower edge. Where all is full, it is the place that does least harm.
 */
export function clearPlace(strip: Size, wanted: Point, { wheel, buttons, card }: Taken, area: Rect): Point {
  const right = area.x + area.width - strip.width
  const bottom = area.y + area.height - strip.height
  const hidden = (place: Point) =>
    COSTS.wheel * coveredBy({ ...strip, ...place }, wheel) + COSTS.button * coveredBy({ ...strip, ...place }, buttons)
  const costOf = (x: number, y: number) =>
    // The class looks for the code on the same side.
    Math.hypot(x - wanted.x, (y - wanted.y) / 2) +
    (y === area.y || y === bottom ? 0 : COSTS.awayFromEdge) +
    (card ? COSTS.card * coveredBy(card, [{ ...strip, x, y }]) : 0)

  let best = { x: wanted.x, y: wanted.y }
  let lowest = hidden(wanted)
  if (!lowest) return best
  const places = steps(area.y, bottom).flatMap((y) => steps(area.x, right).map((x) => ({ x, y, cost: costOf(x, y) })))
  for (const { x, y, cost } of places.sort((one, other) => one.cost - other.cost)) {
    if (cost >= lowest) break
    const whole = cost + hidden({ x, y })
    if (whole >= lowest) continue
    best = { x, y }
    lowest = whole
  }
  return best
}

const steps = (from: number, to: number) => [
  ...Array.from({ length: Math.max(0, Math.ceil((to - from) / STEP)) }, (_, index) => from + index * STEP),
  to,
]

/** How much of these places lies below the strip: the sum of their hidden shares, so that a small button counts as much as a large tile. */
export function coveredBy(strip: Rect, taken: Rect[]): number {
  return taken.reduce(
    (sum, { x, y, width, height }) =>
      sum + (shared(strip.x, strip.width, x, width) * shared(strip.y, strip.height, y, height)) / (width * height),
    0,
  )
}

const shared = (from: number, size: number, otherFrom: number, otherSize: number) =>
  Math.max(0, Math.min(from + size, otherFrom + otherSize) - Math.max(from, otherFrom))
