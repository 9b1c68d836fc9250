/*
 * Takes pen input on a card, paints it at once and hands the finished strokes to the lesson.
 * Places from the pens become card points and feed one Brush for each contact in a CardInk, which
 * paints through the InkSurface and queues finished strokes until a flush calls
 * onAnnotationCreate. Props flow the other way through generateRenderData, which sets the card's
 * size before its strokes. The surface lasts as long as the component, while the CardInk is
 * replaced with the card and has to be closed before its successor takes over.
 */
import './ink.css'
import { autorun } from 'mobx'
import { Component, createRef, type ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Component as CardComponent, NewComponent } from '../../model/Component.ts'
import { registerPendingChanges } from '../card/pendingChanges.ts'
import type { PointerPlace, PointerRecord } from '../controls/createPointerEvents.ts'
import { Brush, createStrokeComponent, type StrokeComponent, toSegment } from './Brush.ts'
import { CardInk, type CardInkOwner } from './CardInk.ts'
import { InkSurface } from './InkSurface.ts'
import { listenToPens } from './listenToPens.ts'
import { OpenPages, writeOnPage } from './openPages.ts'
import { PEN_MODE, PenState } from './PenState.ts'
import { type Contact, determineCursor, getPenAttributes, type PenAttributes } from './penAttributes.ts'
import type { PenPoint } from './pens.ts'
import { recognizeShape } from './recognition.ts'
import type { InkPoint, Segment, Stroke } from './strokes.ts'

export interface AnnotationLayerProps {
  cardId: string
  model: { components?: readonly CardComponent[] }
  /** The open pages of the card's documents. */
  pages?: OpenPages
  cardSize: Size
  scaleFactor: number
  /** The card's ink, backmost first. */
  composition: readonly Stroke[]
  /** The pointer writes, and shows the pen. */
  annotateEnable?: boolean
  /** Instruments and the board's own pens may write, whatever the tool. */
  editable?: boolean
  /** The quiet time before finished strokes are handed over, in milliseconds. */
  flushTimer?: number
  /**
   * Turns a place in the window into card units. Without it every place counts as the card's
   * origin.
   */
  getRelativePoint?(place: Pick<PointerPlace, 'clientX' | 'clientY'>): InkPoint
  /** With the card that they were drawn on, which needn't be shown any more. */
  onAnnotationCreate?(components: NewComponent[], cardId: string): unknown
}

type Press = Pick<PointerRecord, 'identifier' | 'pointer'> & Contact

/** A card's ink. Strokes are painted inside the input's own handler: React draws nothing while a pen moves. */
export class AnnotationLayer extends Component<AnnotationLayerProps> {
  static readonly members: string[] = [COMPONENT_TYPE.SCRIBBLE, COMPONENT_TYPE.HIGHLIGHT]

  private readonly element = createRef<HTMLDivElement>()
  private readonly footprints = createRef<SVGPathElement>()
  private readonly surface = new InkSurface(() => this.generateRenderData())
  private ink = new CardInk(this.surface, ownerOf(this.props))
  private stopListening?: () => void

  override componentDidMount(): void {
    // A closed CardInk no longer paints finished strokes, so a mount that follows an unmount needs
    // a new one.
    this.ink = new CardInk(this.surface, ownerOf(this.props))
    this.generateRenderData()
    this.listen()
  }

  override componentDidUpdate(before: AnnotationLayerProps): void {
    const { cardId, annotateEnable, editable } = this.props
    // On the same card only the owner changes: queued strokes and those under the pens live on,
    // and are numbered and handed over by the newest props.
    if (cardId === before.cardId) this.ink.owner = ownerOf(this.props)
    else {
      // The old ink still has the former card's owner here, so its last strokes go to that card.
      this.ink.close()
      this.ink = new CardInk(this.surface, ownerOf(this.props))
      this.showFootprints()
    }
    this.generateRenderData()
    // listen() ends the strokes under way, so running it at every update would cut a line short
    // whenever the lesson changes.
    if (annotateEnable !== before.annotateEnable || editable !== before.editable) this.listen()
  }

  override componentWillUnmount(): void {
    this.stopListening?.()
    // This comes before the release of the surface, because closing may still paint, and painting
    // gives an emptied canvas its full size back.
    this.ink.close()
    this.surface.release()
  }

  /** An instrument hands in its own point in place of the pointer's. */
  handlePointerDown = (press: Press, point?: PenPoint): void => {
    const pen = this.getPenAttributes(press, point)
    // An instrument's point gets no style, so Brush falls back to freehand and doesn't pull the
    // point onto an axis.
    const style = point ? undefined : PenState.annotationModeForMode(pen.mode)
    this.ink.press(press.identifier, new Brush(pen, point ?? this.pointOf(press.pointer), style))
    this.showFootprints()
  }

  handlePointerMove = ({ identifier, pointer }: Press, point?: PenPoint): void => {
    this.move(identifier, [point ?? this.pointOf(pointer)])
  }

  handlePointerUp = ({ identifier, pointer }: Press, point?: PenPoint): void => {
    this.release(identifier, point ?? this.pointOf(pointer))
  }

  handleFlushEvent = (): void => void this.flushAnnotationComponents()

  /**
   * Leaves strokes under the pens alone. The promise resolves even if the one from
   * onAnnotationCreate is rejected, as CardInk logs that error.
   */
  flushAnnotationComponents(): Promise<void> {
    return this.ink.flush()
  }

  /** Hands over all ink now, that under the pens too. */
  commitAnnotation = (): void => {
    void this.ink.commit()
    this.showFootprints()
  }

  getPenAttributes(contact?: Contact, point?: PenPoint): PenAttributes {
    return getPenAttributes(Boolean(this.props.annotateEnable), contact, point)
  }

  /** Leaves an arc as ink, clockwise from the first angle to the second. */
  annotationDrawArc(fill: string, width: number, center: InkPoint, radius: number, [from, to]: [number, number]): void {
    // A stored arc runs the shorter way round, so a long one is made of several.
    const pieces = Math.max(1, Math.ceil(Math.abs(to - from) / (Math.PI / 2)))
    // From 0 to 3π/2 there are 3 pieces, with bounds 0, π/2, π and 3π/2. Neighbours compute their
    // common bound alike, so they meet without a gap; equal angles still give one piece.
    const angleAt = (piece: number) => from + ((to - from) * piece) / pieces
    const segments = Array.from({ length: pieces }, (_, piece) =>
      toSegment('arc', { center, radius, angles: [angleAt(piece), angleAt(piece + 1)] }),
    )
    // Goes straight to the queue, without a brush and so without shape recognition.
    this.ink.add(fineStroke(fill, width, segments))
  }

  annotationDrawLine(fill: string, width: number, points: InkPoint[]): void {
    if (points.length > 0) this.ink.add(fineStroke(fill, width, linesThrough(points)))
  }

  /** A scribble through the points in the pen's colour and width. It isn't on the card yet. */
  addScribble(points: InkPoint[]): NewComponent {
    // The first point stands for the contact when the pen is determined; an empty list falls back
    // to the origin.
    const pen = this.getPenAttributes({}, points[0] ?? { x: 0, y: 0 })
    return createStrokeComponent(pen, linesThrough(points))
  }

  override render(): ReactNode {
    const { cardSize, scaleFactor, composition, annotateEnable, editable } = this.props
    // A card that can't be written on and has no ink gets no canvas at all. The canvas refs are
    // fixed functions, since a new one at each render would make the surface forget what it has
    // painted.
    const canWrite = annotateEnable || editable
    return (
      <div
        ref={this.element}
        data-layer="annotable-layer"
        className={annotateEnable ? 'ov-ink-layer mod-writing' : 'ov-ink-layer'}
        style={{ width: cardSize.width * scaleFactor, height: cardSize.height * scaleFactor }}
      >
        {(canWrite || composition.length > 0) && <canvas ref={this.surface.attachDry} />}
        {canWrite && <canvas ref={this.surface.attachWet} />}
        {canWrite && (
          <svg aria-hidden="true" viewBox={`0 0 ${cardSize.width} ${cardSize.height}`}>
            <path ref={this.footprints} className="ov-ink-layer__footprint" />
          </svg>
        )}
      </div>
    )
  }

  private generateRenderData(): void {
    const { cardId, cardSize, scaleFactor, composition, model } = this.props
    // With scaleFactor 0.5 on a screen of 2 device pixels per CSS pixel, the density is 1 pixel
    // for each card unit. The surface may lower it for large cards.
    const isResized = this.surface.setCard(cardId, cardSize, scaleFactor * (window.devicePixelRatio || 1))
    // The second list is wider than what is shown: a stroke that was handed over counts as arrived
    // once the model holds it, even if the composition leaves it out.
    this.ink.setComposition(composition, model.components)
    if (isResized) this.ink.showWet()
  }

  private listen(): void {
    this.stopListening?.()
    this.stopListening = undefined
    // Comes before the check below, so that ink is also handed over when writing has just been
    // switched off.
    this.commitAnnotation()
    const { annotateEnable, editable } = this.props
    const layer = this.element.current
    if (!layer || !(annotateEnable || editable)) return
    const stops = [
      listenToPens(layer, layer.closest('.card') ?? layer, {
        onDown: this.handlePointerDown,
        // The places of one call go on as a single batch, so the canvas is painted once for all of
        // them.
        onMove: (identifier, places) => this.move(identifier, places.map(this.pointOf)),
        // Without a place the stroke ends at its newest point.
        onUp: (identifier, place) => this.release(identifier, place && this.pointOf(place)),
      }),
      registerPendingChanges(this.commitAnnotation, this.handleFlushEvent),
      autorun(() => {
        // Runs again when MobX state that it has read changes. The captured annotateEnable is a
        // plain value, which is renewed by listen() running again.
        layer.style.cursor = annotateEnable ? determineCursor(this.getPenAttributes()) : ''
      }),
    ]
    window.addEventListener('blur', this.handleFlushEvent)
    this.stopListening = () => {
      window.removeEventListener('blur', this.handleFlushEvent)
      for (const stop of stops) stop()
    }
  }

  private readonly pointOf = (place: PointerPlace): InkPoint => this.props.getRelativePoint?.(place) ?? { x: 0, y: 0 }

  private move(identifier: number, points: PenPoint[]): void {
    this.ink.move(identifier, points)
    this.showFootprints()
  }

  private release(identifier: number, point?: PenPoint): void {
    this.ink.release(identifier, point)
    this.showFootprints()
  }

  /** A circle under each eraser. */
  private showFootprints(): void {
    const circles = this.ink.erasers.map(({ lastPoint, penAttr }) => {
      // A fine of 4 gives a radius of 5. The path starts at the left edge and draws two half
      // circles, 10 units to the right and back.
      const r = penAttr.fine / 2 + 3
      // Points of an arc have no x, so they get no circle.
      return 'x' in lastPoint
        ? `M${lastPoint.x - r} ${lastPoint.y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0`
        : ''
    })
    const path = this.footprints.current
    // Written only on a change, which spares the DOM during the moves of ordinary pens.
    if (path && (path.getAttribute('d') ?? '') !== circles.join('')) path.setAttribute('d', circles.join(''))
  }
}

/** Tied to these very properties, so that what is flushed late still goes to its own card. */
function ownerOf(props: AnnotationLayerProps): CardInkOwner {
  const { cardId, model, pages = new OpenPages(), flushTimer = 500, onAnnotationCreate } = props
  const components = model.components ?? []
  return {
    flushTimer,
    // Missing ordinals count as 0. If the highest is 30, two flushed strokes get 40 and 50, unless
    // strokes handed over earlier are higher still.
    highestOrdinal: () => components.reduce((most, { ordinal }) => Math.max(most, ordinal || 0), 0),
    place: (stroke) => writeOnPage(stroke, components, pages),
    onCreate: (strokes) => onAnnotationCreate?.(strokes, cardId),
    intercept(stroke, { penAttr }) {
      // Recognised shapes skip the queue. An empty list also counts as dealt with, so the stroke
      // is dropped; undefined keeps it as ink.
      const shapes = penAttr.mode === PEN_MODE.SHAPE_RECOGNITION ? recognizeShape(stroke, penAttr) : undefined
      if (shapes?.length) onAnnotationCreate?.(shapes, cardId)
      return shapes !== undefined
    },
  }
}

function fineStroke(fill: string, width: number, segments: Segment[]): StrokeComponent {
  return createStrokeComponent({ mode: PEN_MODE.PEN, fill, width, fine: width, opacity: 1 }, segments)
}

function linesThrough(points: InkPoint[]): Segment[] {
  // Points a, b and c give the segments a–b and b–c. A single point gives one segment from itself
  // to itself, a dot, and no points give none.
  const starts = points.length > 1 ? points.slice(0, -1) : points
  return starts.map((point, index) => toSegment('curve', [point, points[index + 1] ?? point]))
}
