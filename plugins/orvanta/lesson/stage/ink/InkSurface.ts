import type { Edges, Size } from '#foundation/utils/geometry.ts'
import type { Brush } from './Brush.ts'
import { drawStrokeGroup, drawStrokes, widthOf } from './drawStrokes.ts'
import { findPicture, forgetPictures, keepPicture, startsWith } from './inkPictures.ts'
import { countSpared, sheetsOf } from './openPages.ts'
import { outlineOf, regionAround, type Segment, type Stroke } from './strokes.ts'

/** Fewer strokes than these are drawn more quickly than a picture of them is kept. */
const STROKES_A_PICTURE = 40
/** Larger canvases fail on tablets; a card zoomed in beyond this grows softer instead. */
const MOST_PIXELS = 2 ** 24

/** A stroke is the same one before and after the lesson has given it an id. */
export const strokeKey = ({ id, blob }: Stroke): string => blob?.createId ?? id ?? ''

/**
 * The two canvases of a card's ink. Finished strokes lie on the dry one, and erasers work there. Strokes under way lie
 * on the wet one, where their tips can be drawn anew; at the release the finished stroke is drawn dry, just as after a
 * reload.
 */
export class InkSurface {
  private dry: HTMLCanvasElement | null = null
  private wet: HTMLCanvasElement | null = null
  private cardId = ''
  private card: Size = { width: 1, height: 1 }
  private pixels: Size = { width: 0, height: 0 }
  /** The keys of the strokes on the dry canvas; none while it holds anything else. */
  private painted?: string[]
  private pictured = 0
  private readonly onLoss: () => void

  /** `onLoss` is to show everything again: the canvases were emptied. */
  constructor(onLoss: () => void) {
    this.onLoss = onLoss
  }

  attachDry = (canvas: HTMLCanvasElement | null): void => {
    this.dry = canvas
    this.painted = undefined
    canvas?.addEventListener('contextrestored', this.handleLoss)
  }

  attachWet = (canvas: HTMLCanvasElement | null): void => {
    this.wet = canvas
  }

  /** `density` is the screen's pixels for one card unit. Tells whether anything has changed. */
  setCard(cardId: string, card: Size, density: number): boolean {
    const former = this.place
    const ratio = Math.min(density, Math.sqrt(MOST_PIXELS / (card.width * card.height)))
    this.cardId = cardId
    this.card = card
    this.pixels = { width: Math.round(card.width * ratio) || 1, height: Math.round(card.height * ratio) || 1 }
    if (this.place !== former) this.painted = undefined
    return this.place !== former
  }

  /** Makes the dry canvas show these strokes and the erasers under way, painting no more than it must. */
  show(strokes: readonly Stroke[], erasers: readonly Brush[]): void {
    const context = this.contextOf(this.dry)
    if (!context) return
    const keys = strokes.map(strokeKey)
    const { painted } = this
    if (painted?.length === keys.length && startsWith(keys, painted)) return
    const spared = countSpared(strokes)
    const canAdd = painted && erasers.length === 0 && startsWith(keys, painted) && painted.length >= spared
    const known = canAdd ? painted.length : this.beginAnew(context, keys, spared)
    if (known < spared) this.drawSheets(context, strokes)
    else drawStrokes(context, strokes.slice(known))
    this.painted = keys
    for (const eraser of erasers) drawStrokeGroup(context, eraser.group)
  }

  /** An eraser takes away all that is painted, so ink that it has spared is painted apart. */
  private drawSheets(context: CanvasRenderingContext2D, strokes: readonly Stroke[]): void {
    const canvas = document.createElement('canvas')
    for (const sheet of sheetsOf(strokes)) {
      const apart = this.contextOf(canvas)
      if (!apart) return
      apart.clearRect(0, 0, this.card.width, this.card.height)
      drawStrokes(apart, sheet)
      context.save()
      context.resetTransform()
      context.drawImage(canvas, 0, 0)
      context.restore()
    }
    // Tablets have little memory for canvases, and are slow to give it back.
    canvas.width = 0
  }

  erase(eraser: Brush, segments: readonly Segment[]): void {
    const context = this.contextOf(this.dry)
    if (context) drawStrokeGroup(context, eraser.group, segments)
  }

  /** The canvases have left the page. Each card has its own, as large as the screen, and browsers keep them long. */
  release(): void {
    this.painted = undefined
    for (const canvas of [this.dry, this.wet]) if (canvas) canvas.width = 0
  }

  /** An eraser's finished stroke is on the canvas already, unless another eraser has been at work in between. */
  noteErased(stroke: Stroke, wasAlone: boolean): void {
    this.painted = wasAlone && this.painted ? [...this.painted, strokeKey(stroke)] : undefined
  }

  /** Paints the strokes under way anew, within one region or all over. */
  showWet(brushes: readonly Brush[], region: Edges = this.wholeCard): void {
    const context = this.contextOf(this.wet)
    if (!context) return
    const box = this.onWholePixels(region)
    const rectangle = [box.left, box.top, box.right - box.left, box.bottom - box.top] as const
    context.save()
    context.beginPath()
    context.rect(...rectangle)
    context.clip()
    context.clearRect(box.left - 1, box.top - 1, rectangle[2] + 2, rectangle[3] + 2)
    for (const brush of brushes) {
      const touching = [...brush.segments, ...brush.tip].filter((segment) => overlap(reachOf(brush, [segment]), box))
      drawStrokeGroup(context, brush.group, touching)
    }
    context.restore()
  }

  /** For a moment at which no eraser is under way. */
  takePicture(): void {
    if (!this.dry || !this.painted || this.painted.length < this.pictured + STROKES_A_PICTURE) return
    keepPicture(this.cardId, this.place, this.painted, this.dry)
    this.pictured = this.painted.length
  }

  /** A graphics card that starts anew, as after a sleep, takes the contents of all canvases along. */
  private readonly handleLoss = (): void => {
    forgetPictures()
    this.painted = undefined
    this.onLoss()
  }

  private get place(): string {
    return [this.cardId, this.card.width, this.card.height, this.pixels.width, this.pixels.height].join()
  }

  private get wholeCard(): Edges {
    return { left: 0, top: 0, right: this.card.width, bottom: this.card.height }
  }

  /** Empties the canvas down to the best picture of so many strokes, and tells how many that shows. */
  private beginAnew(context: CanvasRenderingContext2D, keys: string[], least: number): number {
    const found = findPicture(this.place, keys)
    const picture = found && found.keys.length >= least ? found : undefined
    context.save()
    context.resetTransform()
    context.clearRect(0, 0, this.pixels.width, this.pixels.height)
    if (picture) context.drawImage(picture.canvas, 0, 0)
    context.restore()
    this.pictured = picture?.keys.length ?? 0
    return this.pictured
  }

  private contextOf(canvas: HTMLCanvasElement | null): CanvasRenderingContext2D | null {
    const { width, height } = this.pixels
    if (canvas && (canvas.width !== width || canvas.height !== height)) Object.assign(canvas, { width, height })
    const context = canvas?.getContext('2d') ?? null
    context?.setTransform(width / this.card.width, 0, 0, height / this.card.height, 0, 0)
    return context
  }

  /** A clip through the middle of pixels would leave seams. */
  private onWholePixels({ left, top, right, bottom }: Edges): Edges {
    const [x, y] = [this.pixels.width / this.card.width, this.pixels.height / this.card.height]
    return {
      left: Math.floor(left * x - 1) / x,
      top: Math.floor(top * y - 1) / y,
      right: Math.ceil(right * x + 1) / x,
      bottom: Math.ceil(bottom * y + 1) / y,
    }
  }
}

/** Where some segments of a stroke leave ink. */
export function reachOf({ group }: Brush, segments: readonly Segment[]): Edges {
  const widest = segments.reduce((most, segment) => Math.max(most, widthOf(group, segment)), 0)
  return regionAround(segments.flatMap(outlineOf), widest / 2 + 2)
}

const overlap = (a: Edges, b: Edges) => a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom
