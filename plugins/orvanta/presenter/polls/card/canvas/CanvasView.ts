import { makeAutoObservable, observableRef } from 'mobx'
import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { Bounds } from '../model/grid.ts'

const { WIDTH, WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS

/** So much of the canvas is in sight on a screen of any size. */
const SEEN = { width: 1100, height: 620 }
const SMALLEST_SCALE = 0.4
/** For the answers of a whole class all is drawn smaller, down to this share: they can still be read. */
const LEAST_SHARE = 0.6
/** For the count on a bubble's corner, and some air. */
const AROUND_BUBBLE = 40

/** The part of the canvas that a polling card shows. Places are in canvas pixels from its middle, whatever the scale. */
export class CanvasView {
  size: Size = SEEN
  /** The canvas's element. */
  layer: HTMLElement | null = null
  private wanted: Point = { x: 0, y: 0 }
  /** What a poll's answers take. */
  private room = { pollId: '', ...SEEN }

  constructor() {
    const records = { size: observableRef, wanted: observableRef, room: observableRef }
    makeAutoObservable<this, 'wanted' | 'room'>(this, { ...records, layer: false })
  }

  get scale(): number {
    const scaleFor = ({ width, height }: Size) => Math.min(this.size.width / width, this.size.height / height)
    return Math.max(SMALLEST_SCALE, scaleFor(SEEN) * LEAST_SHARE, Math.min(scaleFor(SEEN), scaleFor(this.room)))
  }

  /** The place in the middle of the view, which never shows more than the canvas. */
  get focus(): Point {
    const [width, height] = [this.size.width / this.scale, this.size.height / this.scale]
    return keepOnCanvas(this.wanted, { width, height })
  }

  resize(size: Size): void {
    this.size = size
  }

  lookAt(place: Point): void {
    this.wanted = place
  }

  /** Has a poll's bubbles in sight from its place. The room stays when the teacher then moves some of them. */
  makeRoom(pollId: string, middle: Point, bubbles: readonly (Point & { id: string })[]): void {
    const drawn = new Map(this.listBubbles().map((element) => [element.dataset.bubbleId, element]))
    const room = { ...(this.room.pollId === pollId ? this.room : SEEN), pollId }
    for (const { id, x, y } of bubbles) {
      const { offsetWidth = 0, offsetHeight = 0 } = drawn.get(id) ?? {}
      room.width = Math.max(room.width, 2 * Math.abs(x - middle.x) + offsetWidth + AROUND_BUBBLE)
      room.height = Math.max(room.height, 2 * Math.abs(y - middle.y) + offsetHeight + AROUND_BUBBLE)
    }
    this.room = room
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
  measureBubbles(): (Bounds & { id: string })[] {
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

/** The nearest place at which something of that size, around it, is all on the canvas. */
export function keepOnCanvas({ x, y }: Point, { width, height }: Size): Point {
  const within = (value: number, reach: number) => Math.min(Math.max(value, -Math.max(reach, 0)), Math.max(reach, 0))
  return { x: within(x, WIDTH_D2 - width / 2), y: within(y, HEIGHT_D2 - height / 2) }
}
