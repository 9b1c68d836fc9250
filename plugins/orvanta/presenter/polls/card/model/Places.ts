import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Bounds } from './grid.ts'

const { WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS
/** For the count on a bubble's corner, and some air. One below the other, words with their names fill the rows as they are. */
const GAP = { x: 32, y: 14 }
const FIELD: Size = { width: 250, height: 125 }

/** Boxes by the fields of the canvas on which they lie, so that a place is held against its neighbours only. */
export class Places<Box extends Bounds> {
  private readonly boxes = new Map<number, Box[]>()

  take(box: Box): void {
    for (const field of fieldsUnder(box)) {
      const there = this.boxes.get(field)
      if (there) there.push(box)
      else this.boxes.set(field, [box])
    }
  }

  /** One of those that are in the way of a box. */
  findUnder(box: Bounds, counts: (other: Box) => boolean = () => true): Box | undefined {
    const { left, right, top, bottom } = box
    const around = { left: left - GAP.x, right: right + GAP.x, top: top - GAP.y, bottom: bottom + GAP.y }
    for (const field of fieldsUnder(around)) {
      for (const other of this.boxes.get(field) ?? []) if (touches(box, other) && counts(other)) return other
    }
    return undefined
  }
}

export function touches(one: Bounds, other: Bounds): boolean {
  return (
    one.left < other.right + GAP.x &&
    other.left < one.right + GAP.x &&
    one.top < other.bottom + GAP.y &&
    other.top < one.bottom + GAP.y
  )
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
