import { makeAutoObservable, observableRef, observableShallow } from 'mobx'
import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Edges, Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'

const { WIDTH, WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS

/** So much of the canvas is in sight on a screen of any size, unless a poll takes less or more. */
export const SEEN: Size = { width: 1100, height: 620 }
/** A poll with little to show is drawn so much larger. */
const LARGEST_SHARE = 2
/**
 * For the answers of a whole class all is drawn smaller, down to such a scale and such a share of the usual one: words can still
 * be read, and drawings known. On a phone, bars that are cut off would hide answers.
 */
const LEAST = {
  words: { scale: 0.4, share: 0.49 },
  drawings: { scale: 0.4, share: 0.44 },
  bars: { scale: 0, share: 0.49 },
}
/** For the count on a bubble's corner, and some air. */
const AROUND_BUBBLES = 30

/** So many pixels of the screen are covered by what lies over the card. */
type Covered = Pick<Edges, 'top' | 'bottom'>
const NOTHING: Covered = { top: 0, bottom: 0 }

const AROUND_PLACE: Edges = around({ x: 0, y: 0 }, SEEN)

interface RoomOptions {
  moved?: readonly Edges[]
  of?: keyof typeof LEAST
}

/** The part of the canvas that a polling card shows. Places are in canvas pixels from its middle, whatever the scale. */
export class CanvasView {
  size: Size = SEEN
  covered: Covered = NOTHING
  /** The canvas's element. */
  layer: HTMLElement | null = null
  /** How large each bubble is drawn, by its id. */
  readonly sizes = new Map<string, Size>()
  private wanted: Point = { x: 0, y: 0 }
  /** The teacher has moved the view. */
  private isPanned = false
  /** The poll that is looked at, and what it takes around its place. */
  private frame = { key: '', bounds: AROUND_PLACE, least: LEAST.words }
  /** One for all bubbles: when hundreds change together, the card is drawn anew once, and not for each. */
  private watch: ResizeObserver | undefined = undefined

  constructor() {
    const records = { size: observableRef, sizes: observableShallow, wanted: observableRef, frame: observableRef }
    makeAutoObservable<this, 'wanted' | 'frame' | 'watch'>(this, { ...records, layer: false, watch: false })
  }

  private get free(): Size {
    const { top, bottom } = this.covered
    return { ...this.size, height: this.size.height - top - bottom }
  }

  /** At which all of the poll just fits, within limits. */
  get scale(): number {
    const { bounds, least } = this.frame
    const { left, right, top, bottom } = bounds
    const usual = scaleFor(SEEN, this.size)
    const fitting = scaleFor({ width: right - left, height: bottom - top }, this.free)
    return Math.max(least.scale, usual * least.share, Math.min(usual * LARGEST_SHARE, fitting))
  }

  /** The place in the middle of the view, which never shows more than the canvas. */
  get focus(): Point {
    const { wanted, scale, size, free, covered } = this
    const seen = { width: size.width / scale, height: size.height / scale }
    if (this.isPanned) return keepOnCanvas(wanted, seen)
    const { left, right, top, bottom } = this.frame.bounds
    // Of more than a phone has room for, the question at the left stays in sight.
    const x = wanted.x + Math.min((left + right) / 2, left + seen.width / 2)
    const y = wanted.y + middleOf(top, bottom, free.height / scale) - (covered.top - covered.bottom) / 2 / scale
    return keepOnCanvas({ x, y }, seen)
  }

  resize(size: Size, covered = NOTHING): void {
    this.size = size
    this.covered = covered
  }

  lookAt(place: Point): void {
    this.wanted = place
    this.isPanned = false
  }

  panTo(place: Point): void {
    this.wanted = place
    this.isPanned = true
  }

  /**
   * Has a poll's bubbles in sight, whose boxes are counted from the poll's place. Under the same key the room only grows, and not
   * for those that the teacher has moved.
   */
  makeRoom(key: string, boxes: readonly Edges[], { moved = [], of = 'words' }: RoomOptions = {}): void {
    const known = this.frame.key === key ? [this.frame.bounds] : moved.map(withAir)
    const taken = [...known, ...boxes.map(withAir)]
    const all = taken.length > 0 ? taken : [AROUND_PLACE]
    const bounds = {
      left: Math.min(...all.map(({ left }) => left)),
      top: Math.min(...all.map(({ top }) => top)),
      right: Math.max(...all.map(({ right }) => right)),
      bottom: Math.max(...all.map(({ bottom }) => bottom)),
    }
    this.frame = { key, bounds, least: LEAST[of] }
  }

  /** Follows the size of a bubble's element. The answer ends it. */
  watchBubble(id: string, element: HTMLElement): () => void {
    this.watch ??= new ResizeObserver((entries) => this.noteSizes(entries.map(({ target }) => target as HTMLElement)))
    const { watch } = this
    watch.observe(element)
    this.noteSize(id, element)
    return () => watch.unobserve(element)
  }

  measureAnew(): void {
    this.noteSizes(this.listBubbles())
  }

  private noteSizes(elements: readonly HTMLElement[]): void {
    for (const element of elements) this.noteSize(element.dataset.bubbleId!, element)
  }

  private noteSize(id: string, { offsetWidth: width, offsetHeight: height }: HTMLElement): void {
    const known = this.sizes.get(id)
    if (known?.width !== width || known.height !== height) this.sizes.set(id, { width, height })
  }

  /** Of a place on the screen. The stage around the card may be scaled too. */
  toCanvas({ x, y }: Point): Point {
    const { left, top, width } = this.layer!.getBoundingClientRect()
    return { x: ((x - left) * WIDTH) / width - WIDTH_D2, y: ((y - top) * WIDTH) / width - HEIGHT_D2 }
  }

  /** Of a way across the screen. */
  toCanvasShift({ x, y }: Point): Point {
    const factor = WIDTH / this.layer!.getBoundingClientRect().width
    return { x: x * factor, y: y * factor }
  }

  findBubble(id: string): HTMLElement | undefined {
    return this.listBubbles().find(({ dataset }) => dataset.bubbleId === id)
  }

  /** The boxes of the drawn bubbles, the lowest first. */
  measureBubbles(): (Edges & { id: string })[] {
    const stacked = this.listBubbles().sort((one, other) => Number(one.style.zIndex) - Number(other.style.zIndex))
    return stacked.map((element) => {
      const { left, top, right, bottom } = element.getBoundingClientRect()
      const [start, end] = [this.toCanvas({ x: left, y: top }), this.toCanvas({ x: right, y: bottom })]
      return { id: element.dataset.bubbleId ?? '', left: start.x, top: start.y, right: end.x, bottom: end.y }
    })
  }

  private listBubbles(): HTMLElement[] {
    return [...(this.layer?.querySelectorAll<HTMLElement>(':scope > .bubble') ?? [])]
  }
}

function around({ x, y }: Point, { width, height }: Size): Edges {
  return { left: x - width / 2, right: x + width / 2, top: y - height / 2, bottom: y + height / 2 }
}

function scaleFor({ width, height }: Size, room: Size): number {
  return Math.min(room.width / width, room.height / height)
}

/** Of more than there is room for below each other, what is around the poll's place stays in sight. */
function middleOf(start: number, end: number, room: number): number {
  const middle = (start + end) / 2
  const reach = end - start > room + 1 ? Math.max(0, room - SEEN.height) / 2 : Infinity
  return Math.max(-reach, Math.min(middle, reach))
}

function withAir({ left, top, right, bottom }: Edges): Edges {
  const air = AROUND_BUBBLES
  return { left: left - air, top: top - air, right: right + air, bottom: bottom + air }
}

/** The nearest place at which something of that size, around it, is all on the canvas. */
export function keepOnCanvas({ x, y }: Point, { width, height }: Size): Point {
  const within = (value: number, reach: number) => Math.min(Math.max(value, -Math.max(reach, 0)), Math.max(reach, 0))
  return { x: within(x, WIDTH_D2 - width / 2), y: within(y, HEIGHT_D2 - height / 2) }
}
