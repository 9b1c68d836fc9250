import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { notePendingChanges } from '../card/pendingChanges.ts'
import type { Brush, StrokeComponent } from './Brush.ts'
import { type InkSurface, reachOf, strokeKey } from './InkSurface.ts'
import type { PenPoint } from './pens.ts'
import type { Stroke } from './strokes.ts'

export interface CardInkOwner {
  /** The quiet time after the last pen has lifted, in milliseconds; with 0 every stroke is handed over at once. */
  flushTimer: number
  /** The highest ordinal on the card. */
  highestOrdinal(): number
  /** The stroke as it belongs to what lies under it at this moment. */
  place(stroke: StrokeComponent): StrokeComponent
  onCreate(strokes: StrokeComponent[]): unknown
  /** Answers true when it has dealt with a finished stroke, which then isn't kept as ink. */
  intercept(stroke: StrokeComponent, brush: Brush): boolean
}

const ORDINAL_STEP = 10
/** Pieces of strokes that wait for a quiet moment. A school refuses a student's message with twice as many. */
const MOST_WAITING = 4000
/** How long a stroke that was handed over is shown without the lesson holding it: it may have been refused. */
const RETURN_PATIENCE = 1500

/** All ink of one card: what the lesson holds, what is on its way there, and what is under the pens. */
export class CardInk {
  owner: CardInkOwner
  readonly brushes = new Map<number, Brush>()
  private readonly surface: InkSurface
  private composition: readonly Stroke[] = []
  private handedOver: StrokeComponent[] = []
  private annotationQueue: StrokeComponent[] = []
  /** Two erasers at once leave their marks in another order than they are stored in. */
  private erasersCrossed = false
  private isClosed = false
  private timer?: ReturnType<typeof setTimeout>

  constructor(surface: InkSurface, owner: CardInkOwner) {
    this.surface = surface
    this.owner = owner
  }

  /** Takes the strokes that are seen of those which the lesson holds now. */
  setComposition(composition: readonly Stroke[], held: readonly Stroke[] = composition): void {
    this.composition = composition
    if (this.handedOver.length > 0) {
      const arrived = new Set(held.map(strokeKey))
      this.handedOver = this.handedOver.filter((stroke) => !arrived.has(strokeKey(stroke)))
    }
    this.showDry()
    if (this.brushes.size === 0) this.surface.takePicture()
  }

  press(identifier: number, brush: Brush): void {
    this.release(identifier)
    clearTimeout(this.timer)
    this.brushes.set(identifier, brush)
    if (brush.isEraser) this.erasersCrossed = this.erasers.length > 1
    else this.surface.showWet(this.pens, reachOf(brush, [...brush.segments, ...brush.tip]))
  }

  move(identifier: number, points: readonly PenPoint[]): void {
    const brush = this.brushes.get(identifier)
    if (!brush) return
    const { tip, segments } = brush
    const known = segments.length
    for (const point of points) brush.moveTo(point)
    if (brush.isEraser) this.surface.erase(brush, segments.slice(known))
    else this.surface.showWet(this.pens, reachOf(brush, [...tip, ...segments.slice(known), ...brush.tip]))
  }

  /** Without a point the stroke ends where it has got to. */
  release(identifier: number, point?: PenPoint): void {
    const brush = this.brushes.get(identifier)
    if (!brush) return
    const { tip, segments } = brush
    const known = segments.length
    const stroke = brush.finish(point)
    this.brushes.delete(identifier)
    if (brush.isEraser) {
      this.surface.erase(brush, segments.slice(known))
      this.surface.noteErased(stroke, !this.erasersCrossed)
    } else {
      this.surface.showWet(this.pens, reachOf(brush, [...tip, ...segments]))
    }
    if (this.owner.intercept(stroke, brush)) this.flushLater()
    else this.add(stroke)
  }

  add(stroke: StrokeComponent): void {
    this.annotationQueue.push(this.owner.place(stroke))
    notePendingChanges(this, true)
    this.showDry()
    this.flushLater()
  }

  /** Hands the queued strokes over in one batch, above everything on the card. */
  flush(): Promise<void> {
    clearTimeout(this.timer)
    if (this.annotationQueue.length === 0) return Promise.resolve()
    const highest = Math.max(this.owner.highestOrdinal(), this.handedOver.at(-1)?.ordinal ?? 0)
    const strokes = this.annotationQueue.map((stroke, at) => ({
      ...stroke,
      ordinal: highest + ORDINAL_STEP * (at + 1),
    }))
    this.annotationQueue = []
    this.handedOver.push(...strokes)
    return Promise.resolve(this.owner.onCreate(strokes))
      .catch((error) => ErrorLog.error('CardInk -> flush', error))
      .then(() => {
        notePendingChanges(this, this.annotationQueue.length > 0)
        setTimeout(() => this.forget(strokes), RETURN_PATIENCE)
      })
  }

  /** Ends the strokes under way, too. */
  commit(): Promise<void> {
    for (const identifier of [...this.brushes.keys()]) this.release(identifier)
    return this.flush()
  }

  /** The surface goes on to another card, or off the page. */
  close(): void {
    void this.commit()
    this.isClosed = true
  }

  /** After the canvases have changed their size. */
  showWet(): void {
    if (this.pens.length > 0) this.surface.showWet(this.pens)
  }

  get erasers(): Brush[] {
    return [...this.brushes.values()].filter((brush) => brush.isEraser)
  }

  private get pens(): Brush[] {
    return [...this.brushes.values()].filter((brush) => !brush.isEraser)
  }

  private get waitingPieces(): number {
    return this.annotationQueue.flatMap(({ blob }) => blob.__groups.flatMap(({ points }) => points)).length
  }

  private flushLater(): void {
    clearTimeout(this.timer)
    if (this.owner.flushTimer === 0 || this.waitingPieces > MOST_WAITING) void this.flush()
    else if (this.brushes.size === 0) this.timer = setTimeout(() => this.flush(), this.owner.flushTimer)
  }

  private forget(strokes: StrokeComponent[]): void {
    if (!this.handedOver.some((stroke) => strokes.includes(stroke))) return
    this.handedOver = this.handedOver.filter((stroke) => !strokes.includes(stroke))
    this.showDry()
  }

  private showDry(): void {
    if (!this.isClosed)
      this.surface.show([...this.composition, ...this.handedOver, ...this.annotationQueue], this.erasers)
  }
}
