/*
 * Calculates distances, crossings, rotations and positions on plain numbers, without any state.
 * The distance functions all end in `distanceFromPointToPointSquared`, which hands the coordinates
 * to `forceRealSequence`; the root is taken only by the variants without "Squared". Angles are in
 * radians, and only `toDeg` and `toRad` deal with degrees.
 */
import { forceRealSequence, sum } from './numbers.ts'

export type Pair = [number, number]

export interface Size {
  width: number
  height: number
}

export interface Edges {
  left: number
  top: number
  right: number
  bottom: number
}

const FULL_TURN = 2 * Math.PI

/**
 * `t` isn't limited to 0 to 1: `intersectLineSegments` needs points beyond the ends, and
 * `distanceFromPointToSegmentSquared` limits it beforehand.
 */
export function interpolate(a: number, b: number, t: number): number {
  return a + (b - a) * t
}

/** The same direction as an angle from 0 up to a full turn. */
export function radianModulo(angle: number): number {
  if (!Number.isFinite(angle)) throw new Error(`${angle} must be a finite number.`)
  const rest = angle % FULL_TURN
  // The second remainder is for tiny negative angles, where adding a full turn rounds to a full
  // turn itself.
  return (rest < 0 ? rest + FULL_TURN : rest) % FULL_TURN
}

export function distanceFromPointToPoint(x1: number, y1: number, x2: number, y2: number): number {
  return Math.sqrt(distanceFromPointToPointSquared(x1, y1, x2, y2))
}

export function distanceFromPointToPointSquared(x1: number, y1: number, x2: number, y2: number): number {
  forceRealSequence([x1, y1, x2, y2])
  return (x2 - x1) ** 2 + (y2 - y1) ** 2
}

export function magnitude(...components: number[]): number {
  return Math.sqrt(sum(components.map((component) => component ** 2)))
}

export function normalize(...components: number[]): number[] {
  const length = magnitude(...components)
  // Lengths below the epsilon, not just 0, are refused.
  if (length < Number.EPSILON) throw new Error('Cannot normalize null vector.')
  return components.map((component) => component / length)
}

/**
 * The comparison is strict, so with a tolerance of 0 a point doesn't even equal itself.
 */
export function equivPoints(x1: number, y1: number, x2: number, y2: number, tolerance = Number.EPSILON): boolean {
  forceRealSequence([tolerance])
  return distanceFromPointToPoint(x1, y1, x2, y2) < tolerance
}

export function distanceFromPointToSegment(
  px: number,
  py: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): number {
  return Math.sqrt(distanceFromPointToSegmentSquared(px, py, x1, y1, x2, y2))
}

export function distanceFromPointToSegmentSquared(
  px: number,
  py: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): number {
  forceRealSequence([px, py])
  const length = distanceFromPointToPointSquared(x1, y1, x2, y2)
  // A segment of no length is a point; going on would divide by 0.
  if (length === 0) return distanceFromPointToPointSquared(px, py, x1, y1)
  // The share of the segment at which the point's perpendicular meets its line: for 5, 3 and the
  // segment from 0, 0 to 10, 0 it is 50 / 100 = 0.5.
  const along = ((px - x1) * (x2 - x1) + (py - y1) * (y2 - y1)) / length
  const t = Math.min(1, Math.max(0, along))
  return distanceFromPointToPointSquared(px, py, interpolate(x1, x2, t), interpolate(y1, y2, t))
}

/** Whether a point lies inside a rectangle; a point on an edge does not. */
export function pointInRect(
  px: number,
  py: number,
  left: number,
  top: number,
  right: number,
  bottom: number,
  isYDown = false,
): boolean {
  forceRealSequence([px, py, left, top, right, bottom])
  const [low, high] = isYDown ? [top, bottom] : [bottom, top]
  return left < px && px < right && low < py && py < high
}

export interface Intersection {
  x: number | undefined
  y: number | undefined
  onLine1: boolean
  onLine2: boolean
}

/** Where two segments' lines cross, and whether that lies between the ends of each; parallel lines cross nowhere. */
export function intersectLineSegments(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  x3: number,
  y3: number,
  x4: number,
  y4: number,
): Intersection {
  // Zero when the directions are parallel, which includes segments on one line and a segment of no
  // length.
  const divisor = (y4 - y3) * (x2 - x1) - (x4 - x3) * (y2 - y1)
  if (divisor === 0) return { x: undefined, y: undefined, onLine1: false, onLine2: false }
  const [a, b] = [y1 - y3, x1 - x3]
  // Shares of each segment's length up to the crossing. For 0, 0 to 1, 1 and 0, 4 to 4, 0 the
  // divisor is -8, `along1` is 2 and `along2` is 0.5: they cross at 2, 2, beyond the end of the
  // first.
  const along1 = ((x4 - x3) * a - (y4 - y3) * b) / divisor
  const along2 = ((x2 - x1) * a - (y2 - y1) * b) / divisor
  return {
    x: interpolate(x1, x2, along1),
    y: interpolate(y1, y2, along1),
    onLine1: along1 > 0 && along1 < 1,
    onLine2: along2 > 0 && along2 < 1,
  }
}

/** The point of an ellipse around the origin that lies opposite to the angle's direction. */
export function pointOnEllipse(rx: number, ry: number, angle: number): Pair {
  const direction = radianModulo(angle)
  const slope = Math.tan(direction)
  // Solves the ellipse's equation for y = slope * x. The root gives only the size of x, so the
  // side has to come from the direction.
  const x = (rx * ry) / Math.sqrt(ry ** 2 + rx ** 2 * slope ** 2)
  // Angle 0 gets -1, so with radii 2 and 1 it yields -2, 0.
  const sign = direction > Math.PI / 2 && direction < 1.5 * Math.PI ? 1 : -1
  return [sign * x, sign * x * slope]
}

export function toDeg(radians: number): number {
  return (radians * 180) / Math.PI
}

export function toRad(degrees: number): number {
  return (degrees * Math.PI) / 180
}

/**
 * Where y points up, a positive angle turns clockwise: a quarter turn takes 2, 1 around 1, 1 to 1,
 * 0. `polarToCartesian` counts its angle the other way.
 */
export function rotatePointAroundPoint(x: number, y: number, angle: number, cx = 0, cy = 0): Pair {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return [cos * (x - cx) + sin * (y - cy) + cx, cos * (y - cy) - sin * (x - cx) + cy]
}

export function polarToCartesian(cx: number, cy: number, r: number, angle: number): Pair {
  return [cx + r * Math.cos(angle), cy + r * Math.sin(angle)]
}
