/*
 * Turns a box into the path of a shape that fills it. Straight-edged shapes are tables of
 * fractions that one factory scales to the box, while curved ones are put together from arcs, and
 * stars are computed on a unit circle and then stretched. Straight runs of points end in the same
 * helper, which moves to the first point, draws lines to the rest and closes the path on request.
 * The functions keep no state: each call builds a new path.
 */
import { boxAround, type Point, stretch } from './Point.ts'
import { SvgPath } from './SvgPath.ts'

/** Draws a shape so that it fills a box. Lines are joined to vertices by number: their order never changes. */
export type Outline = (x: number, y: number, w: number, h: number) => SvgPath

export const rect = polygon(0, 0, 1, 0, 1, 1, 0, 1)
export const triangle = polygon(0.5, 0, 1, 1, 0, 1)
export const rightTriangle = polygon(0, 0, 1, 1, 0, 1)
export const parallelogram = polygon(0.25, 0, 1, 0, 0.75, 1, 0, 1)
export const trapezoid = polygon(0.25, 0, 0.75, 0, 1, 1, 0, 1)
/**
 * Each pair is one vertex. In a box of 100 by 100 at the origin these are (50, 0), (100, 38.2),
 * (80.9, 100), (19.1, 100) and (0, 38.2).
 */
export const pentagon = polygon(0.5, 0, 1, 0.382, 0.809, 1, 0.191, 1, 0, 0.382)
export const hexagon = polygon(0.25, 0, 0.75, 0, 1, 0.5, 0.75, 1, 0.25, 1, 0, 0.5)
export const octagon = polygon(0.29, 0, 0.71, 0, 1, 0.29, 1, 0.71, 0.71, 1, 0.29, 1, 0, 0.71, 0, 0.29)
export const arrow = polygon(0, 0.28, 0.56, 0.28, 0.56, 0, 1, 0.5, 0.56, 1, 0.56, 0.72, 0, 0.72)
export const checkmark = polygon(0, 0.6, 0.14, 0.43, 0.36, 0.66, 0.85, 0, 1, 0.15, 0.38, 1)

/** An ellipse with a vertex on each side. Drawn against the clock, it is a hole in what is drawn around it. */
export function circle(x: number, y: number, w: number, h: number, isHole = false): SvgPath {
  const [rx, ry] = [w / 2, h / 2]
  // The direction decides which side comes first: right for a solid ellipse, left for a hole. The
  // sweep flag below must turn with it, or the quarters would bulge inwards.
  const [first, last] = isHole ? [x, x + w] : [x + w, x]
  const path = new SvgPath().M(x + rx, y)
  const quarterTo = (endX: number, endY: number) => path.A(rx, ry, 0, 0, !isHole, endX, endY)
  quarterTo(first, y + ry)
  quarterTo(x + rx, y + h)
  quarterTo(last, y + ry)
  return quarterTo(x + rx, y).Z
}

export function roundedRect(x: number, y: number, w: number, h: number, corner = 8): SvgPath {
  return rounded(x, y, w, h, corner, [])
}

export function speechBubble(x: number, y: number, w: number, h: number): SvgPath {
  // The body takes the upper 78% and the tail's tip reaches the box's lower edge. For 200 by 100
  // the tail leaves the body at (84, 78), has its tip at (36, 100) and returns at (44, 78).
  const body = 0.78 * h
  const tail = [
    { x: x + 0.42 * w, y: y + body },
    { x: x + 0.18 * w, y: y + h },
    { x: x + 0.22 * w, y: y + body },
  ]
  // The corner is at most a fifth of the width, so the tail's return at 0.22 of it never lies
  // beyond the start of the lower left corner.
  return rounded(x, y, w, body, 0.2 * Math.min(w, body), tail)
}

export function star(x: number, y: number, w: number, h: number, tips = 5): SvgPath {
  // The inner radius grows with the number of tips, which keeps many tips from becoming needles:
  // 0.382 for five, about 0.64 for eight and 0.75 for twelve.
  const inner = tips <= 5 ? 0.382 : 1 - 3.2 / (tips + 1)
  const points = Array.from({ length: 2 * tips }, (_, index) => {
    const [angle, radius] = [(index * Math.PI) / tips, index % 2 ? inner : 1]
    return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) }
  })
  // A five-tipped star does not fill the square around its circle, so its points are stretched to
  // the full box first. That leaves them at the origin, hence the shift.
  return polyline(points, 0, 0, w, h).destructiveTransform((point) => ({ x: x + point.x, y: y + point.y }))
}

export function smiley(x: number, y: number, w: number, h: number, withoutOutline = false): SvgPath {
  const [ux, uy, qx, qy] = [w / 14, h / 14, w / 4, h / 4]
  // These are the outer edges of the two eyes, and the mouth spans the same width. For a box 84
  // wide at x 0 they are 22 and 62, with eyes 12 wide.
  const [left, right] = [x + qx - ux + w / 12, x + 3 * qx - w / 12 + ux]
  const eye = (eyeLeft: number) => circle(eyeLeft, y + qy - uy + h / 8, 2 * ux, 2 * uy, true)
  const span = right - left
  return (withoutOutline ? new SvgPath() : circle(x, y, w, h))
    .extend(eye(left))
    .extend(eye(right - 2 * ux))
    .M(right, y + qy + h / 8 + uy + qy / 2)
    .a(span / 2, qy, 0, 1, 1, -span, 0)
    .h(span)
}

/** The points stretched to a box of the given corners' size, at the origin. */
export function polyline(
  points: readonly Point[],
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  { closed = true } = {},
): SvgPath {
  if (!Array.isArray(points) || !points.every((point) => Number.isFinite(point?.x) && Number.isFinite(point?.y))) {
    throw new TypeError('polyline requires an array of objects with shape { x: Number, y: Number }')
  }
  const { left, top, width, height } = boxAround(points)
  const [across, down] = [stretch(width, x1 - x0), stretch(height, y1 - y0)]
  // Measuring from the points' own box makes their origin and scale irrelevant: only their
  // proportions count.
  const stretched = points.map(({ x, y }) => ({ x: (x - left) * across, y: (y - top) * down }))
  return through(stretched, closed)
}

export function through(points: readonly Point[], closed: boolean): SvgPath {
  const path = new SvgPath()
  for (const [index, { x, y }] of points.entries()) path[index === 0 ? 'M' : 'L'](x, y)
  // Without points there is no start to return to, so an empty path stays empty even when it
  // should be closed.
  return closed && points.length > 0 ? path.Z : path
}

/** The corners are pairs of fractions of the box. */
function polygon(...corners: number[]): Outline {
  return (x, y, w, h) => {
    const corner = (_: unknown, index: number) => ({
      x: x + corners[2 * index]! * w,
      y: y + corners[2 * index + 1]! * h,
    })
    return through(Array.from({ length: corners.length / 2 }, corner), true)
  }
}

/** The detour is taken on the way back along the lower edge. */
function rounded(x: number, y: number, w: number, h: number, corner: number, detour: Point[]): SvgPath {
  // The radius is held to half of the shorter side, so that neighbouring arcs meet at most and
  // never overlap: a height of 10 turns a corner of 8 into 5.
  const r = Math.min(corner, w / 2, h / 2)
  const [right, bottom] = [x + w, y + h]
  const path = new SvgPath().M(x + r, y)
  const cornerTo = (endX: number, endY: number) => path.A(r, r, 0, 0, 1, endX, endY)
  path.L(right - r, y)
  cornerTo(right, y + r).L(right, bottom - r)
  cornerTo(right - r, bottom)
  // The lower edge is drawn from right to left, so the detour's points must come in that order
  // too.
  for (const point of detour) path.L(point.x, point.y)
  path.L(x + r, bottom)
  cornerTo(x, bottom - r).L(x, y + r)
  return cornerTo(x + r, y).Z
}
