import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { ComponentBlob } from '../../model/Component.ts'
import { joinCurves } from './joinCurves.ts'
import { ANNOTATION_MODE, type AnnotationMode, PEN_MODE } from './PenState.ts'
import type { PenAttributes } from './penAttributes.ts'
import { ArcPen, DefaultPen, FinePen, type Pen, type PenPoint, type SegmentCallback, type SegmentData } from './pens.ts'
import { outlineOf, regionAround, type Segment, type StrokeGroup, short, shortPoint } from './strokes.ts'

/** A finished stroke that the lesson doesn't hold yet. */
export type StrokeComponent = {
  type: typeof COMPONENT_TYPE.SCRIBBLE | typeof COMPONENT_TYPE.HIGHLIGHT
  ordinal?: number
  styles: { top: number; left: number; width: number; height: number }
  blob: { createId: string; __groups: StrokeGroup[] } & Pick<ComponentBlob, 'onPage' | 'erasedPages'>
}

/** One pointer's stroke, from its press to its release. */
export class Brush {
  readonly penAttr: PenAttributes
  readonly startPoint: PenPoint
  readonly segments: Segment[] = []
  readonly group: StrokeGroup
  /** The newest point, which ends the stroke if it is never released. */
  lastPoint: PenPoint
  private readonly style: AnnotationMode
  private readonly algo: Pen

  constructor(penAttr: PenAttributes, startPoint: PenPoint, style: AnnotationMode = ANNOTATION_MODE.FREEHAND) {
    this.penAttr = penAttr
    this.startPoint = startPoint
    this.lastPoint = startPoint
    this.style = style
    this.group = strokeGroupOf(penAttr, this.segments)
    this.algo = choosePen(penAttr, (_isFirst, kind, data) => this.segments.push(toSegment(kind, data)))
    this.algo.penDown(startPoint)
  }

  get isEraser(): boolean {
    return !this.group.fill
  }

  /** The piece between the last segment and the pen, which the next point will replace. */
  get tip(): Segment[] {
    const { tip } = this.algo
    return tip ? [toSegment('curve', tip)] : []
  }

  moveTo(point: PenPoint): void {
    this.lastPoint = this.holdToAxis(point)
    this.algo.penMove(this.lastPoint)
  }

  finish(point = this.lastPoint): StrokeComponent {
    this.algo.penUp(this.holdToAxis(point))
    // An eraser has done its work by now, and is to look just so later.
    return createStrokeComponent(this.penAttr, this.isEraser ? this.segments : joinCurves(this.segments))
  }

  private holdToAxis(point: PenPoint): PenPoint {
    if ('arc' in point || 'arc' in this.startPoint) return point
    if (this.style === ANNOTATION_MODE.VERTICAL) return { x: this.startPoint.x, y: point.y }
    return this.style === ANNOTATION_MODE.HORIZONTAL ? { x: point.x, y: this.startPoint.y } : point
  }
}

export function createStrokeComponent(pen: PenAttributes, segments: readonly Segment[]): StrokeComponent {
  const { left, top, right, bottom } = regionAround(segments.flatMap(outlineOf))
  return {
    type: pen.mode === PEN_MODE.HIGHLIGHTER ? COMPONENT_TYPE.HIGHLIGHT : COMPONENT_TYPE.SCRIBBLE,
    styles: { top: short(top), left: short(left), width: short(right - left), height: short(bottom - top) },
    blob: {
      createId: String(Math.round(Math.random() * 100_000_000)),
      __groups: [strokeGroupOf(pen, [...segments])],
    },
  }
}

/** The stored form of what a pen reports. Handwriting recognition reads a first point of every segment, arcs too. */
export function toSegment(type: 'arc' | 'curve', data: SegmentData): Segment {
  if (Array.isArray(data)) return { type, points: data.map(shortPoint) }
  if ('points' in data) return { type, points: data.points.map(shortPoint), radius: data.radius }
  const arc = { type, center: shortPoint(data.center), radius: short(data.radius), angles: [...data.angles] }
  return { ...arc, points: outlineOf(arc).slice(0, 1).map(shortPoint) }
}

function strokeGroupOf({ fine, fill, opacity }: PenAttributes, points: Segment[]): StrokeGroup {
  return { fine, ...(fill && { fill }), opacity, points }
}

function choosePen({ arc, fine, mode, width }: PenAttributes, onSegmentAdded: SegmentCallback): Pen {
  if (arc) return new ArcPen(onSegmentAdded)
  if (fine) return new FinePen(onSegmentAdded)
  const pen = new DefaultPen(onSegmentAdded)
  const isHighlighter = mode === PEN_MODE.HIGHLIGHTER
  pen.penMinWidth = width * (isHighlighter ? 3 : 0.5)
  pen.penMaxWidth = isHighlighter ? 3 * width : 2 * width + 3
  return pen
}
