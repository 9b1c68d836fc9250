import type { Edges } from '#foundation/utils/geometry.ts'
import type { ComponentBlob, Point, StrokeSegment } from '../../model/Component.ts'

export type { StrokeGroup } from '../../model/Component.ts'

export type InkPoint = Point

/**
 * One piece of a stroke, in card units. With a `center` it is an arc of that `radius`, the shorter way round between its
 * `angles`. Otherwise `radius` is its width: two `points` are a line, and those between the ends of three or four bend it.
 */
export type Segment = StrokeSegment

/** What drawing needs of a scribble or highlight. */
export interface Stroke {
  id?: string
  blob?: Pick<ComponentBlob, 'createId' | '__groups' | 'onPage' | 'erasedPages'>
}

/** A hundredth of a card unit is less than a pixel at any zoom, and keeps a card of handwriting small. */
export const short = (value: number): number => Math.round(value * 100) / 100

export const shortPoint = ({ x, y }: InkPoint): InkPoint => ({ x: short(x), y: short(y) })

export function regionAround(points: readonly InkPoint[], margin = 0): Edges {
  const region = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity }
  for (const { x, y } of points) {
    region.left = Math.min(region.left, x - margin)
    region.top = Math.min(region.top, y - margin)
    region.right = Math.max(region.right, x + margin)
    region.bottom = Math.max(region.bottom, y + margin)
  }
  return region
}

export function isArc(segment: Segment): segment is Segment & { center: InkPoint; radius: number; angles: number[] } {
  return Number.isFinite(segment.center?.x) && segment.radius !== undefined && segment.angles?.length === 2
}

/** How far an arc turns: the shorter way, so that a compass draws on across the half turn, where angles jump. */
export function sweepOf([from = 0, to = 0]: number[]): number {
  return Math.atan2(Math.sin(to - from), Math.cos(to - from))
}

const ARC_STEPS = 8

/** Points that a segment stays among. */
export function outlineOf(segment: Segment): InkPoint[] {
  if (!isArc(segment)) return segment.points ?? []
  const { center, radius, angles } = segment
  return Array.from({ length: ARC_STEPS + 1 }, (_, step) => {
    const angle = angles[0]! + (sweepOf(angles) * step) / ARC_STEPS
    return { x: center.x + radius * Math.cos(angle), y: center.y + radius * Math.sin(angle) }
  })
}
