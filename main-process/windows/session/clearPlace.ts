import type { Point, Rect, Size } from '#host/types.ts'

const STEP = 20

/** What makes a place worse, in pixels of a longer way from the wanted one. */
const COSTS = {
  /** Something of the wheel is hidden, which nothing outweighs. */
  wheel: 1_000_000,
  /** A whole button is hidden. */
  button: 20_000,
  /** Of a button at least a rim is. */
  touched: 5000,
  /** It is hidden twice, as a dialog lies over it, but will be pressed once that has closed. */
  behind: 800,
  /** All of the strip lies on rows, though on none of their words and buttons. */
  row: 2500,
  /** All of it lies on the card that is shown or worked on. */
  card: 500,
  /** It hangs between the screen's upper and lower edge. */
  awayFromEdge: 400,
}

export interface Taken {
  wheel: Rect[]
  /** What is read first and pressed in the window in front, whether it is on at the moment or not. */
  buttons: Rect[]
  /** The same of the page on which a dialog lies. */
  behind?: Rect[]
  rows?: Rect[]
  card?: Rect
}

/**
 * The wanted place, if the strip covers nothing there; else one near it, rather on the same side and at the screen's upper
 * or lower edge. Where all is full, it is the place that does least harm.
 */
export function clearPlace(strip: Size, wanted: Point, taken: Taken, area: Rect): Point {
  const right = area.x + area.width - strip.width
  const bottom = area.y + area.height - strip.height
  const { rows = [], card } = taken
  const costOf = (x: number, y: number) =>
    // The class looks for the code on the same side.
    Math.hypot(x - wanted.x, (y - wanted.y) / 2) +
    (y === area.y || y === bottom ? 0 : COSTS.awayFromEdge) +
    COSTS.row * lyingOn({ ...strip, x, y }, rows) +
    COSTS.card * lyingOn({ ...strip, x, y }, card ? [card] : [])

  let best = { x: wanted.x, y: wanted.y }
  let lowest = harmAt({ ...strip, ...best }, taken)
  if (!lowest) return best
  const places = steps(area.y, bottom).flatMap((y) => steps(area.x, right).map((x) => ({ x, y, cost: costOf(x, y) })))
  for (const { x, y, cost } of places.sort((one, other) => one.cost - other.cost)) {
    if (cost >= lowest) break
    const whole = cost + harmAt({ ...strip, x, y }, taken)
    if (whole >= lowest) continue
    best = { x, y }
    lowest = whole
  }
  return best
}

/** How bad it is that the strip hides what it does there: 0 where that is nothing. */
export function harmAt(strip: Rect, { wheel, buttons, behind = [] }: Taken): number {
  return (
    COSTS.wheel * coveredBy(strip, wheel) +
    COSTS.button * coveredBy(strip, buttons) +
    COSTS.touched * buttons.filter((button) => shareOn(button, strip)).length +
    COSTS.behind * coveredBy(strip, behind)
  )
}

const steps = (from: number, to: number) => [
  ...Array.from({ length: Math.max(0, Math.ceil((to - from) / STEP)) }, (_, index) => from + index * STEP),
  to,
]

/** How much of these places lies below the strip: the sum of their hidden shares, so that a small button counts as much as a large tile. */
export function coveredBy(strip: Rect, taken: Rect[]): number {
  return taken.reduce((sum, place) => sum + shareOn(place, strip), 0)
}

/** Which share of the strip lies on these. */
const lyingOn = (strip: Rect, places: Rect[]) => places.reduce((sum, place) => sum + shareOn(strip, place), 0)

const shareOn = (one: Rect, other: Rect) =>
  (shared(one.x, one.width, other.x, other.width) * shared(one.y, one.height, other.y, other.height)) /
  (one.width * one.height)

const shared = (from: number, size: number, otherFrom: number, otherSize: number) =>
  Math.max(0, Math.min(from + size, otherFrom + otherSize) - Math.max(from, otherFrom))
