import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import { keepOnCanvas, SEEN_OF_MANY } from '../canvas/CanvasView.ts'
import { type Anchor, BUBBLE_TYPES, type BubbleRecord } from './BubbleRecord.ts'
import type { Bounds } from './grid.ts'
import { Places, touches } from './Places.ts'

const { WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS
const { TEXT_RESPONSE, CREATIVE_RESPONSE, OVERVIEW } = BUBBLE_TYPES
const STEP = { x: 40, y: 24 }
/** Places that are tried for all bubbles together, which takes a fifth of a second. Those of a full class need far fewer. */
const MOST_TRIED = 300_000
/** Bars grow downwards from here above their place. */
const ABOVE_BARS = 160

/** Where a bubble was drawn, and how large it was. */
export interface Shown extends Point, Size {
  /** The place that its poll had for it, which has another one once the poll's own card is there, and who had said it. */
  home: Point & Pick<BubbleRecord, 'names'>
}

/** The box of a bubble. One that the teacher hasn't put anywhere may move. */
interface Box extends Bounds {
  loose?: { bubble: BubbleRecord; size: Size; place: Point; hasRoom: boolean }
}

/**
 * The bubbles with room for all that they hold: an answer that another one would cover moves to the nearest free place.
 * One that has its place keeps it until it grows or shrinks, so that nothing moves while the teacher sorts the others.
 * Only of more words than a board shows, those of who has said far more make room for what is new.
 */
export function spreadBubbles(
  bubbles: readonly BubbleRecord[],
  sizes: ReadonlyMap<string, Size>,
  shown: ReadonlyMap<string, Shown>,
  anchors: readonly Anchor[] = [],
): BubbleRecord[] {
  const canvas = new Canvas()
  for (const bubble of bubbles) if (!isFree(bubble)) canvas.places.take(boxOf(bubble, sizes.get(bubble.id)))
  const waiting = new Set<BubbleRecord>()
  const lay = (bubble: BubbleRecord) => {
    const size = sizes.get(bubble.id)
    if (!size || !isFree(bubble)) return
    const earlier = shown.get(bubble.id)
    const isSameSize = earlier?.width === size.width && earlier.height === size.height
    const hasSameHome = earlier?.home.x === bubble.x && earlier.home.y === bubble.y
    const isKept = isSameSize && hasSameHome
    const stays = isKept && !canvas.places.findUnder(boxOf(earlier, size), ({ loose }) => loose !== undefined)
    if (isKept && !stays && !waiting.has(bubble)) return void waiting.add(bubble)
    if (stays) canvas.put(bubble, size, earlier)
    else canvas.findRoom(bubble, size, bubble)
    const isNew = !stays || earlier.home.names?.length !== bubble.names?.length
    const anchor = isNew && anchors.find(({ pollId }) => pollId === bubble.pollId)
    if (anchor) canvas.bringIntoSight(bubble, anchor)
  }
  bubbles.forEach(lay)
  // Whatever has lost its place, or never had one, leaves the others theirs.
  waiting.forEach(lay)
  return bubbles.map((bubble) => {
    const { x, y } = canvas.placeOf(bubble)
    return x === bubble.x && y === bubble.y ? bubble : { ...bubble, x, y }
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

class Canvas {
  readonly places = new Places<Box>()
  private readonly loose = new Map<string, Required<Box>>()
  private patience = MOST_TRIED
  /** What has found no room. */
  private tooLarge: Size = { width: Infinity, height: Infinity }

  placeOf(bubble: BubbleRecord): Point {
    return this.loose.get(bubble.id)?.loose.place ?? bubble
  }

  put(bubble: BubbleRecord, size: Size, place: Point, hasRoom = true): void {
    const box = { ...boxOf(place, size), loose: { bubble, size, place, hasRoom } }
    this.loose.set(bubble.id, box)
    this.places.take(box)
  }

  /** On a full canvas the rest lies in a corner, where it covers the least. */
  findRoom(bubble: BubbleRecord, size: Size, near: Point): void {
    const isHopeless = size.width >= this.tooLarge.width && size.height >= this.tooLarge.height
    const place = isHopeless ? undefined : (this.search(size, near) ?? this.search(size, { x: 0, y: 0 }))
    if (!place && !isHopeless) this.tooLarge = size
    const corner = { x: WIDTH_D2 - size.width / 2, y: HEIGHT_D2 - size.height / 2 }
    this.put(bubble, size, place ?? corner, place !== undefined)
  }

  /** Where none is free, it takes the room of words whose students have said more than twice as much. These go where it was. */
  bringIntoSight(bubble: BubbleRecord, anchor: Anchor): void {
    const own = this.loose.get(bubble.id)!
    const { size, place, hasRoom } = own.loose
    if (hasRoom && isInSight(own, anchor)) return
    const yields = ({ loose }: Box) =>
      loose?.bubble.pollId === bubble.pollId && wordsBehind(loose!.bubble) > 2 * wordsBehind(bubble)
    const givers = [...this.loose.values()]
      .filter((box) => box.loose.hasRoom && yields(box))
      .sort(
        (one, other) =>
          Number(isInSight(other, anchor)) - Number(isInSight(one, anchor)) ||
          wordsBehind(other.loose.bubble) - wordsBehind(one.loose.bubble) ||
          distance(one.loose.place, anchor) - distance(other.loose.place, anchor),
      )
    const shift = size.width / 2
    // Of a large one, the part nearest to the poll is enough, so that one may give room that is itself only half in sight.
    const places = givers.flatMap(({ left, right, loose: { place, size: given } }) => {
      const room = Math.max(0, given.height - size.height) / 2
      const y = place.y + Math.max(-room, Math.min(anchor.y - place.y, room))
      return [left + shift, right - shift, place.x].map((x) => keepOnCanvas({ x, y }, size))
    })
    const isGiven = (one: Point) => !this.places.findUnder(boxOf(one, size), (box) => box !== own && !yields(box))
    const inSight = places.find((one) => isInSight(boxOf(one, size), anchor) && isGiven(one))
    const better = inSight ?? (hasRoom ? undefined : places.find(isGiven))
    if (!better) return

    this.places.leave(own)
    const free = this.search(size, anchor, (box) => isInSight(box, anchor))
    if (free) return void this.put(bubble, size, free)
    const moved = [...this.loose.values()].filter((box) => box !== own && touches(box, boxOf(better, size)))
    for (const box of moved) this.places.leave(box)
    this.put(bubble, size, better)
    for (const { loose } of moved) this.findRoom(loose.bubble, loose.size, place)
  }

  /** The nearest free place. From the canvas's middle all of it is searched. */
  private search(size: Size, { x, y }: Point, isWanted?: (box: Bounds) => boolean): Point | undefined {
    const [reachX, reachY] = [WIDTH_D2 - size.width / 2, HEIGHT_D2 - size.height / 2]
    for (const way of WAYS) {
      if (this.patience <= 0) break
      const place = { x: x + way.x, y: y + way.y }
      if (Math.abs(place.x) > reachX || Math.abs(place.y) > reachY) continue
      if (isWanted?.(boxOf(place, size)) === false) continue
      this.patience -= 1
      if (!this.places.findUnder(boxOf(place, size))) return place
    }
    return undefined
  }
}

export function isInSight(box: Bounds, { x, y }: Point): boolean {
  const [reachX, reachY] = [SEEN_OF_MANY.width / 2, SEEN_OF_MANY.height / 2]
  return box.left >= x - reachX && box.right <= x + reachX && box.top >= y - reachY && box.bottom <= y + reachY
}

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)

function wordsBehind({ wordsBehind: count = 1 }: BubbleRecord): number {
  return count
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
