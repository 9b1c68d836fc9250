import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import { BUBBLE_TYPES, type BubbleRecord } from './BubbleRecord.ts'
import type { Bounds } from './grid.ts'

const { WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS
const { TEXT_RESPONSE, CREATIVE_RESPONSE, OVERVIEW } = BUBBLE_TYPES
/** For the count on a bubble's corner, and some air. */
const GAP = 32
const STEP = { x: 40, y: 24 }
const FIELD: Size = { width: 250, height: 125 }
/** Places that are tried for all bubbles together, which takes a fifth of a second. Those of a full class need far fewer. */
const MOST_TRIED = 300_000
/** Bars grow downwards from here above their place. */
const ABOVE_BARS = 160

/** Where a bubble was drawn, and how large it was. */
export interface Shown extends Point, Size {
  /** The place that its poll had for it. It has another one once the poll's own card is there. */
  home: Point
}

/**
 * The bubbles with room for all that they hold: an answer that another one would cover moves to the nearest free place.
 * One that has its place keeps it until it grows or shrinks, so that nothing moves while the teacher sorts the others.
 */
export function spreadBubbles(
  bubbles: readonly BubbleRecord[],
  sizes: ReadonlyMap<string, Size>,
  shown: ReadonlyMap<string, Shown>,
): BubbleRecord[] {
  const taken = new Places()
  const all = new Places()
  for (const bubble of bubbles) if (!isFree(bubble)) all.take(boxOf(bubble, sizes.get(bubble.id)))
  const take = (box: Bounds) => {
    taken.take(box)
    all.take(box)
  }
  const patience = { left: MOST_TRIED }
  return bubbles.map((bubble) => {
    const size = sizes.get(bubble.id)
    if (!size || !isFree(bubble)) return bubble
    const earlier = shown.get(bubble.id)
    const isSameSize = earlier?.width === size.width && earlier.height === size.height
    const hasSameHome = earlier?.home.x === bubble.x && earlier.home.y === bubble.y
    const stays = isSameSize && hasSameHome && taken.isFree(boxOf(earlier, size))
    const place = stays ? earlier : findRoom(bubble, size, all, patience)
    take(boxOf(place, size))
    return place.x === bubble.x && place.y === bubble.y ? bubble : { ...bubble, x: place.x, y: place.y }
  })
}

export function boxOf({ x, y, type }: Point & { type?: string }, { width, height }: Size = { width: 0, height: 0 }) {
  const top = type === OVERVIEW ? y - ABOVE_BARS : y - height / 2
  return { left: x - width / 2, right: x + width / 2, top, bottom: top + height }
}

/** An answer that the teacher hasn't put anywhere. */
function isFree({ type, componentId }: BubbleRecord): boolean {
  return !componentId && (type === TEXT_RESPONSE || type === CREATIVE_RESPONSE)
}

function touches(one: Bounds, other: Bounds): boolean {
  return (
    one.left < other.right + GAP &&
    other.left < one.right + GAP &&
    one.top < other.bottom + GAP &&
    other.top < one.bottom + GAP
  )
}

/** Where the canvas is full, a bubble stays. */
function findRoom({ x, y }: Point, size: Size, taken: Places, patience: { left: number }): Point {
  const [reachX, reachY] = [WIDTH_D2 - size.width / 2, HEIGHT_D2 - size.height / 2]
  for (const way of WAYS) {
    if (patience.left <= 0) break
    const place = { x: x + way.x, y: y + way.y }
    if (Math.abs(place.x) > reachX || Math.abs(place.y) > reachY) continue
    patience.left -= 1
    if (taken.isFree(boxOf(place, size))) return place
  }
  return { x, y }
}

/** Boxes by the fields of the canvas on which they lie, so that a place is held against its neighbours only. */
class Places {
  private readonly boxes = new Map<number, Bounds[]>()

  take(box: Bounds): void {
    for (const field of fieldsUnder(box)) {
      const there = this.boxes.get(field)
      if (there) there.push(box)
      else this.boxes.set(field, [box])
    }
  }

  isFree(box: Bounds): boolean {
    const { left, right, top, bottom } = box
    const around = { left: left - GAP, right: right + GAP, top: top - GAP, bottom: bottom + GAP }
    for (const field of fieldsUnder(around)) {
      for (const other of this.boxes.get(field) ?? []) if (touches(box, other)) return false
    }
    return true
  }
}

/** What lies beyond the canvas counts to its edge. */
function* fieldsUnder({ left, right, top, bottom }: Bounds): Generator<number> {
  const columnOf = (x: number) => Math.floor(Math.max(-WIDTH_D2, Math.min(WIDTH_D2, x)) / FIELD.width)
  const rowOf = (y: number) => Math.floor(Math.max(-HEIGHT_D2, Math.min(HEIGHT_D2, y)) / FIELD.height)
  const [lastColumn, firstRow, lastRow] = [columnOf(right), rowOf(top), rowOf(bottom)]
  for (let column = columnOf(left); column <= lastColumn; column++) {
    for (let row = firstRow; row <= lastRow; row++) yield column * 1000 + row
  }
}

/** The nearest first, and rather sideways: a board is wide. */
const WAYS: readonly Point[] = listWays()

function listWays(): Point[] {
  const ways: (Point & { distance: number })[] = []
  for (let x = -WIDTH_D2; x <= WIDTH_D2; x += STEP.x) {
    for (let y = -HEIGHT_D2; y <= HEIGHT_D2; y += STEP.y) ways.push({ x, y, distance: Math.hypot(x / 2, y) })
  }
  return ways.sort((one, other) => one.distance - other.distance)
}
