import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Edges, Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import { looksOf } from '../../service/pollKinds.ts'

const { WIDTH, HEIGHT, WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS
const CELL = { width: 125, height: 93.75 }
/** In cells: the room for the answers of a whole class, for a few, and for bars. */
export const BLOCKS = {
  class: { columns: 16, rows: 12 },
  few: { columns: 8, rows: 8 },
  bars: { columns: 8, rows: 6 },
}

/** Where a poll's own card stands above its anchor. It is drawn beside the answers until the teacher moves it. */
export const POLL_CARD_PLACE = { x: 0, y: -270 }

/** The picture of such a card. Beside typed or drawn answers it is larger, as a board shows more of the canvas for them. */
export const QUESTION = { bars: { width: 275, height: 168 }, answers: { width: 440, height: 269 } }

/** The middle of the free block of cells that is nearest to a point; without one, the canvas's top left corner. All count from its middle. */
export function findClosestFreeGridSpace(
  { x, y }: Point,
  drawn: readonly Edges[],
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
        const touches = ({ left, right, top, bottom }: Edges) =>
          left < column + columns && right >= column && top < row + rows && bottom >= row
        if (distance < shortest && !taken.some(touches)) [best, shortest] = [middle, distance]
      }
    }
    if (best) return best
  }
  return { x: -WIDTH_D2, y: -HEIGHT_D2 }
}

/** The first answers fill this room around their anchor, and the others come at its right, above and below it. */
export const FIRST_ANSWERS = { width: 480, height: 416 }
/** What a board shows besides answers: at their left the question, and air. It is about so many times as wide as high. */
const BOARD = { aspect: 2, left: 560, air: 60 }

/** The places for a poll's answers in their order, around its anchor and on the canvas. */
export function* listGridPositions(typeId: string | undefined, anchor: Point): Generator<Point, never> {
  const { size, places } = looksOf(typeId)?.answer === 'card' ? SLOTS.drawings : SLOTS.words
  for (const place of places) {
    const [x, y] = [anchor.x + place.x, anchor.y + place.y]
    if (Math.abs(x) + size.width / 2 <= WIDTH_D2 && Math.abs(y) + size.height / 2 <= HEIGHT_D2) yield { x, y }
  }
  // The canvas is full.
  for (;;) yield { x: anchor.x, y: anchor.y }
}

const SLOTS = { words: listSlots({ width: 240, height: 104 }), drawings: listSlots({ width: 280, height: 176 }) }

/** Each next answer takes the place for which the board has to show the least more. */
function listSlots(size: Size): { size: Size; places: Point[] } {
  const [columns, rows] = [Math.ceil(WIDTH / size.width), Math.ceil(HEIGHT / size.height)]
  const start = -FIRST_ANSWERS.width / 2
  const places: Point[] = []
  for (let row = -rows; row < rows; row++) {
    for (let column = 0; column < columns; column++)
      places.push({ x: start + (column + 0.5) * size.width, y: (row + 0.5) * size.height })
  }
  const seenWith = ({ x, y }: Point) =>
    Math.max(BOARD.left + x - start + size.width / 2, BOARD.aspect * (BOARD.air + 2 * Math.abs(y) + size.height))
  const distance = ({ x, y }: Point) => Math.hypot(x - start, y)
  return {
    size,
    places: places.sort((one, other) => seenWith(one) - seenWith(other) || distance(one) - distance(other)),
  }
}
