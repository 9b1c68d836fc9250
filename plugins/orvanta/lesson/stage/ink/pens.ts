import type { InkPoint } from './strokes.ts'

/** What a compass or protractor hands in for the pointer's own place: a point of an arc, or a whole straight line. */
export type InstrumentPoint =
  { arc: true; center: InkPoint; radius: number; rangle: number } | { arc: true; points: [InkPoint, InkPoint] }

export type PenPoint = InkPoint | InstrumentPoint

export type SegmentData =
  InkPoint[] | { points: InkPoint[]; radius: number } | { center: InkPoint; radius: number; angles: [number, number] }

export type SegmentCallback = (isFirst: boolean, kind: 'arc' | 'curve', data: SegmentData) => void

/** Turns the points of one stroke into segments. */
export abstract class Pen<Point extends PenPoint = PenPoint> {
  readonly onSegmentAdded: SegmentCallback
  lastPos?: PenPoint
  firstSegment = false

  constructor(onSegmentAdded: SegmentCallback) {
    this.onSegmentAdded = onSegmentAdded
  }

  /** What is shown beyond the reported segments until the next point settles it. */
  get tip(): SegmentData | undefined {
    return undefined
  }

  abstract penDown(point: Point): void
  abstract penMove(point: Point): void
  abstract penUp(point: Point): void
}

/** How far a tap is drawn out downwards, so that it shows. */
const TAP_LENGTH = 5

export class ArcPen extends Pen<InstrumentPoint> {
  lastRangle?: number

  penDown(point: InstrumentPoint): void {
    if ('points' in point) this.onSegmentAdded(this.firstSegment, 'arc', point.points)
    this.lastPos = 'points' in point ? point.points[1] : point
    this.firstSegment = true
  }

  penMove(point: InstrumentPoint): void {
    this.report(point)
    this.lastPos = point
    this.firstSegment = false
  }

  penUp(point: InstrumentPoint): void {
    if ('points' in point || !this.firstSegment) this.report(point)
    else this.penMove({ ...point, center: { x: point.center.x, y: point.center.y + TAP_LENGTH } })
  }

  private report(point: InstrumentPoint): void {
    if ('points' in point) {
      this.onSegmentAdded(this.firstSegment, 'arc', point.points)
      return
    }
    const { center, radius, rangle } = point
    this.onSegmentAdded(this.firstSegment, 'arc', { center, radius, angles: [this.lastRangle ?? rangle, rangle] })
    this.lastRangle = rangle
  }
}

/** Straight pieces of one width. */
export class FinePen extends Pen<InkPoint> {
  declare lastPos?: InkPoint

  penDown(point: InkPoint): void {
    this.lastPos = point
    this.firstSegment = true
  }

  penMove(point: InkPoint): void {
    this.onSegmentAdded(this.firstSegment, 'curve', [placeOf(this.lastPos ?? point), placeOf(point)])
    this.lastPos = point
    this.firstSegment = false
  }

  penUp(point: InkPoint): void {
    this.penMove(this.firstSegment ? { x: point.x, y: point.y + TAP_LENGTH } : point)
  }
}

/** A step of this length or more, in card units, is a stroke as quick as it gets. */
const QUICK_STEP = 40
const QUICK_THINNING = 0.4
/** Widths come in steps, so that most neighbours are painted in one go. */
const WIDTH_STEP = 0.25

/**
 * Curves from midpoint to midpoint of the hand's steps, a little thinner where it is quick. The last half step is its
 * `tip`, so that the ink always reaches the newest point.
 */
export class DefaultPen extends Pen<InkPoint> {
  declare lastPos?: InkPoint
  penMinWidth = 0.5
  /** The width of a slow hand. */
  penMaxWidth = 2
  private reached: InkPoint = { x: 0, y: 0 }
  private pace = 0

  override get tip(): SegmentData | undefined {
    return this.lastPos && { points: [this.reached, placeOf(this.lastPos)], radius: this.width }
  }

  penDown(point: InkPoint): void {
    this.lastPos = point
    this.reached = placeOf(point)
    this.firstSegment = true
    this.pace = 0
  }

  penMove(point: InkPoint): void {
    const last = placeOf(this.lastPos ?? point)
    const step = Math.hypot(point.x - last.x, point.y - last.y)
    if (step === 0) return
    this.pace += (Math.min(1, step / QUICK_STEP) - this.pace) / 4
    const middle = { x: (last.x + point.x) / 2, y: (last.y + point.y) / 2 }
    this.onSegmentAdded(this.firstSegment, 'curve', { points: [this.reached, last, middle], radius: this.width })
    this.reached = middle
    this.lastPos = point
    this.firstSegment = false
  }

  penUp(point: InkPoint): void {
    this.penMove(point)
    this.onSegmentAdded(this.firstSegment, 'curve', { points: [this.reached, placeOf(point)], radius: this.width })
  }

  private get width(): number {
    const thinned = this.penMaxWidth * (1 - QUICK_THINNING * this.pace)
    return Math.max(this.penMinWidth, Math.round(thinned / WIDTH_STEP) * WIDTH_STEP)
  }
}

const placeOf = ({ x, y }: InkPoint): InkPoint => ({ x, y })
