export interface InkPoint {
  x: number
  y: number
}

/** One piece of a stroke, in card units. */
export interface Segment {
  /** "curve" or "arc". */
  type?: string
  /** Two points are a line; the points between the ends of three or four bend it. */
  points?: InkPoint[]
  /** With a `center` the radius of the arc, otherwise the width of the segment. */
  radius?: number
  center?: InkPoint
  /** From where to where the arc runs, the shorter way round. */
  angles?: number[]
}

export interface StrokeGroup {
  /** The eraser has none. */
  fill?: string
  /** The one width of all segments; 0 where each has its own. */
  fine?: number
  opacity?: number
  points?: Segment[]
}

/** What drawing needs of a scribble or highlight. */
export interface Stroke {
  id?: string
  blob?: { createId?: string; __groups?: StrokeGroup[] }
}

export interface Region {
  left: number
  top: number
  right: number
  bottom: number
}

export function regionAround(points: readonly InkPoint[], margin = 0): Region {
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
