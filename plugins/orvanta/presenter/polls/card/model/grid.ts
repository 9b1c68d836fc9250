import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { Anchor } from './BubbleRecord.ts'

const { WIDTH, HEIGHT, WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS
const CELL = { width: 125, height: 93.75 }
/** In cells: the room for the answers of a whole class, for a few, and for bars. */
export const BLOCKS = {
  class: { columns: 16, rows: 12 },
  few: { columns: 8, rows: 8 },
  bars: { columns: 8, rows: 4 },
}

/** Where a poll's own card stands above its anchor, and the room that it takes. */
export const POLL_CARD_PLACE = { x: 0, y: -270, width: 300, height: 192 }

/** Counted from the middle of the canvas. */
export interface Bounds {
  left: number
  top: number
  right: number
  bottom: number
}

/** The middle of the free block of cells that is nearest to a point; without one, the canvas's top left corner. */
export function findClosestFreeGridSpace(
  { x, y }: Point,
  drawn: readonly Bounds[],
  blocks = [BLOCKS.class, BLOCKS.few],
): Point {
  const taken = drawn.map(({ left, top, right, bottom }) => ({
    left: Math.floor((left + WIDTH_D2) / CELL.width),
    right: Math.floor((right + WIDTH_D2) / CELL.width),
    top: Math.floor((top + HEIGHT_D2) / CELL.height),
    bottom: Math.floor((bottom + HEIGHT_D2) / CELL.height),
  }))
  for (const { columns, rows } of blocks) {
    let best: Point | undefined
    let shortest = Infinity
    for (let row = 0; row <= HEIGHT / CELL.height - rows; row++) {
      for (let column = 0; column <= WIDTH / CELL.width - columns; column++) {
        const middle = {
          x: (column + columns / 2) * CELL.width - WIDTH_D2,
          y: (row + rows / 2) * CELL.height - HEIGHT_D2,
        }
        const distance = (middle.x - x) ** 2 + (middle.y - y) ** 2
        const touches = ({ left, right, top, bottom }: Bounds) =>
          left < column + columns && right >= column && top < row + rows && bottom >= row
        if (distance < shortest && !taken.some(touches)) [best, shortest] = [middle, distance]
      }
    }
    if (best) return best
  }
  return { x: -WIDTH_D2, y: -HEIGHT_D2 }
}

/** The room for one bubble of a word or a number, and for one of a sentence or a drawing. */
const SLOTS = { small: spiral({ width: 240, height: 104 }), large: spiral({ width: 300, height: 184 }) }
const SMALL_ANSWERS: unknown[] = [QUESTION_TYPES.WORD_SEED.id, QUESTION_TYPES.NUMBER.id]

/** The places for a poll's answers in their order: outwards from its anchor, around its card, and on the canvas. */
export function* listGridPositions(typeId: string | undefined, anchor: Anchor): Generator<Point, never> {
  const { size, places } = SMALL_ANSWERS.includes(typeId) ? SLOTS.small : SLOTS.large
  const isOnPollCard = ({ x, y }: Point) =>
    Math.abs(x - POLL_CARD_PLACE.x) < (size.width + POLL_CARD_PLACE.width) / 2 &&
    Math.abs(y - POLL_CARD_PLACE.y) < (size.height + POLL_CARD_PLACE.height) / 2
  for (const place of places) {
    const [x, y] = [anchor.x + place.x, anchor.y + place.y]
    const isInside = Math.abs(x) + size.width / 2 <= WIDTH_D2 && Math.abs(y) + size.height / 2 <= HEIGHT_D2
    if (isInside && !(anchor.hasPollCard && isOnPollCard(place))) yield { x, y }
  }
  // The canvas is full.
  for (;;) yield { x: anchor.x, y: anchor.y }
}

/** Rows like those of bricks, in rings that are as wide as a board is. */
function spiral(size: Size): { size: Size; places: Point[] } {
  const [columns, rows] = [Math.ceil(WIDTH / size.width), Math.ceil(HEIGHT / size.height)]
  const places: Point[] = []
  for (let row = -rows; row <= rows; row++) {
    for (let column = -columns; column <= columns; column++)
      places.push({ x: (column + Math.abs(row % 2) / 2) * size.width, y: row * size.height })
  }
  const ring = ({ x, y }: Point) => Math.round(Math.max(Math.abs(x) / 2, Math.abs(y)) + Math.hypot(x / 2, y) / 4)
  const angle = ({ x, y }: Point) => Math.atan2(y, x)
  return { size, places: places.sort((one, other) => ring(one) - ring(other) || angle(other) - angle(one)) }
}
