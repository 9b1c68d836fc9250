import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Edges, Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import { BUBBLE_TYPES, type BubbleRecord } from './BubbleRecord.ts'
import { FIRST_ANSWERS, POLL_CARD_PLACE, QUESTION } from './grid.ts'

const { WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS
const { POLL_CARD, OVERVIEW } = BUBBLE_TYPES
const STEP = { x: 40, y: 24 }
/** For the count on a bubble's corner, and some air. One below the other, words with their names fill the rows as they are. */
const GAP = { x: 32, y: 14 }
/** Places that are tried for all bubbles together, which takes a fifth of a second. Those of a full class need far fewer. */
const MOST_TRIED = 100_000
/** How far bars reach above their place, from where they grow downwards, and to its left where their poll's card is there. */
const BARS = { above: 96, left: 40 }
/** Of a card's bubble, around its picture. */
const FRAME = 24

/** Where a bubble was drawn, and how large it was. */
export interface Shown extends Point, Size {
  /** The place that its poll had for it, which has another one once the poll's own card is there. */
  home: Point
}

/** The box of a bubble. One that the teacher hasn't put anywhere may move. */
interface Box extends Edges {
  isLoose?: boolean
}

/**
 * The bubbles with room for all that they hold: an answer that another one would cover moves to the nearest free place.
 * One that has its place keeps it until it grows or shrinks, so that nothing moves while the teacher sorts the others.
 */
export function spreadBubbles(
  given: readonly BubbleRecord[],
  sizes: ReadonlyMap<string, Size>,
  shown: ReadonlyMap<string, Shown>,
): BubbleRecord[] {
  const bubbles = given.map((one) => {
    if (one.type !== POLL_CARD || !isFree(one)) return one
    return { ...one, ...besideAnswers({ x: one.x - POLL_CARD_PLACE.x, y: one.y - POLL_CARD_PLACE.y }, one.hasBars) }
  })
  const homes = new Map(given.map((bubble) => [bubble.id, bubble]))
  const canvas = new Canvas()
  for (const bubble of bubbles) if (!isFree(bubble)) canvas.boxes.push(boxOf(bubble, sizes.get(bubble.id)))
  const waiting = new Set<BubbleRecord>()
  const lay = (bubble: BubbleRecord) => {
    const size = sizes.get(bubble.id)
    if (!size || !isFree(bubble)) return
    const earlier = shown.get(bubble.id)
    const isSameSize = earlier?.width === size.width && earlier.height === size.height
    const home = homes.get(bubble.id)
    const hasSameHome = earlier?.home.x === home?.x && earlier?.home.y === home?.y
    const isKept = isSameSize && hasSameHome
    const stays = isKept && !canvas.isTaken(boxOf(earlier, size), ({ isLoose }) => isLoose === true)
    if (isKept && !stays && !waiting.has(bubble)) return void waiting.add(bubble)
    canvas.put(bubble, size, stays ? earlier : canvas.findRoom(bubble, size))
  }
  bubbles.forEach(lay)
  // Whatever has lost its place, or never had one, leaves the others theirs.
  waiting.forEach(lay)
  return bubbles.map((bubble) => {
    const { x, y } = canvas.laid.get(bubble.id) ?? bubble
    return x === bubble.x && y === bubble.y ? bubble : { ...bubble, x, y }
  })
}

export function boxOf(
  { x, y, type, hasPollCard }: Point & Partial<BubbleRecord>,
  { width, height }: Size = { width: 0, height: 0 },
): Edges {
  const left = type === OVERVIEW && hasPollCard ? x - BARS.left : x - width / 2
  const top = type === OVERVIEW ? y - BARS.above : y - height / 2
  return { left, right: left + width, top, bottom: top + height }
}

/** The question's place beside its poll's. */
function besideAnswers({ x, y }: Point, hasBars = false): Point {
  const [answers, { width }] = hasBars ? [BARS.left, QUESTION.bars] : [FIRST_ANSWERS.width / 2, QUESTION.answers]
  return { x: x - answers - GAP.x - (width + FRAME) / 2, y }
}

/** The room above bars, or at the place of the question, for what a poll was asked about from a bubble. */
export function boxOfAsked({ x, y, type }: Point & Pick<BubbleRecord, 'type'>): Edges {
  if (type !== OVERVIEW) return boxOf(besideAnswers({ x, y }), QUESTION.answers)
  const size = { width: 480, height: 120 }
  return boxOf({ x, y: y - BARS.above - GAP.y - size.height / 2 }, size)
}

/** An answer or a question that the teacher hasn't put anywhere. */
export function isFree({ componentId }: BubbleRecord): boolean {
  return !componentId
}

class Canvas {
  readonly boxes: Box[] = []
  readonly laid = new Map<string, Point>()
  private patience = MOST_TRIED

  put({ id }: BubbleRecord, size: Size, { x, y }: Point): void {
    this.laid.set(id, { x, y })
    this.boxes.push({ ...boxOf({ x, y }, size), isLoose: true })
  }

  isTaken(box: Edges, counts: (other: Box) => boolean = () => true): boolean {
    return this.boxes.some((other) => touches(box, other) && counts(other))
  }

  /** On a full canvas the rest lies in a corner, where it covers the least. */
  findRoom(near: Point, size: Size): Point {
    const corner = { x: WIDTH_D2 - size.width / 2, y: HEIGHT_D2 - size.height / 2 }
    return this.search(size, near) ?? this.search(size, { x: 0, y: 0 }) ?? corner
  }

  /** The nearest free place. From the canvas's middle all of it is searched. */
  private search(size: Size, { x, y }: Point): Point | undefined {
    const [reachX, reachY] = [WIDTH_D2 - size.width / 2, HEIGHT_D2 - size.height / 2]
    for (const way of WAYS) {
      if (this.patience <= 0) break
      const place = { x: x + way.x, y: y + way.y }
      if (Math.abs(place.x) > reachX || Math.abs(place.y) > reachY) continue
      this.patience -= 1
      if (!this.isTaken(boxOf(place, size))) return place
    }
    return undefined
  }
}

function touches(one: Edges, other: Edges): boolean {
  return (
    one.left < other.right + GAP.x &&
    other.left < one.right + GAP.x &&
    one.top < other.bottom + GAP.y &&
    other.top < one.bottom + GAP.y
  )
}

/** The nearest first, which is none at all, and rather sideways: a board is wide. */
const WAYS: readonly Point[] = listWays()

function listWays(): Point[] {
  const ways: (Point & { distance: number })[] = []
  for (let x = (WIDTH_D2 % STEP.x) - WIDTH_D2; x <= WIDTH_D2; x += STEP.x) {
    for (let y = (HEIGHT_D2 % STEP.y) - HEIGHT_D2; y <= HEIGHT_D2; y += STEP.y)
      ways.push({ x, y, distance: Math.hypot(x / 2, y) })
  }
  return ways.sort((one, other) => one.distance - other.distance)
}
