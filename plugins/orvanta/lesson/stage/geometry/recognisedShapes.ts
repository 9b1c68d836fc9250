/*
 * Draws recognised lines and arcs as one path, and converts fresh primitives to the form in which
 * they are stored. The stored form gives an arc by its two ends, which is what the drawing reads,
 * and keeps the angles because the arc's flags and heads are derived from them.
 */
import type { Primitive } from '../../model/Component.ts'
import { type Point, stretch } from './Point.ts'
import { SvgPath } from './SvgPath.ts'

const HEAD_ANGLE = 0.2 * Math.PI

/** A recognised drawing, stretched from the size at which it was written to that of its box. */
export function hwr(
  _x: number,
  _y: number,
  w: number,
  h: number,
  strokeWidth = 0,
  primitives: readonly Primitive[] = [],
  primitiveWidth = w,
  primitiveHeight = h,
): SvgPath {
  // The box's position is not used: the path starts from the origin, and only the size matters.
  const [across, down] = [stretch(primitiveWidth, w), stretch(primitiveHeight, h)]
  const place = ({ x = 0, y = 0 }: Partial<Point> = {}) => ({ x: x * across, y: y * down })
  const path = new SvgPath()
  const length = 2.5 * strokeWidth + 16

  function drawHead(decoration: string | undefined, { x, y }: Point, direction: number): void {
    if (decoration !== 'arrow') return
    const barb = (angle: number) => [x + length * Math.cos(angle), y + length * Math.sin(angle)] as const
    path.M(...barb(direction - HEAD_ANGLE)).L(x, y)
    // The pen is put back on the tip, so that a line that follows starts there and not at the end
    // of a barb.
    path.L(...barb(direction + HEAD_ANGLE)).M(x, y)
  }

  for (const primitive of primitives) {
    const { type, p1Decoration, p2Decoration, majorRadius = 0, startAngle = 0, sweepAngle = 0 } = primitive
    const [p1, p2] = [place(primitive.p1), place(primitive.p2)]
    if (type === 'line') {
      drawHead(p1Decoration, p1, Math.atan2(p2.y - p1.y, p2.x - p1.x))
      // Only a line that opens the path moves to its start. Later ones go on from where the pen
      // stands, which joins the sides of a figure into one run.
      if (path.decomp.length === 0) path.M(p1.x, p1.y)
      path.L(p2.x, p2.y)
      drawHead(p2Decoration, p2, Math.atan2(p1.y - p2.y, p1.x - p2.x))
    } else if (type === 'arc') {
      drawHead(p1Decoration, p1, startAngle - Math.PI / 2)
      drawHead(p2Decoration, p2, startAngle + sweepAngle - Math.PI / 2)
      // A sweep of 1.5 π sets both flags: it is more than half a turn, and positive angles run
      // clockwise as y points down.
      path.M(p1.x, p1.y).A(majorRadius, majorRadius, 0, Math.abs(sweepAngle) > Math.PI, sweepAngle > 0, p2.x, p2.y)
    }
  }
  return path
}

/** A primitive as a shape keeps it: measured from the shape's corner, an arc by its ends in place of its centre. */
export function toStoredPrimitive(primitive: Primitive, corner: Point): Primitive {
  const { type, p1Decoration, p2Decoration, orientation, minorRadius } = primitive
  const relative = ({ x = 0, y = 0 }: Partial<Point> = {}) => ({ x: x - corner.x, y: y - corner.y })
  const line = { type, p1Decoration, p2Decoration, p1: relative(primitive.p1), p2: relative(primitive.p2) }
  // Types other than line and arc come back untouched, still in the coordinates they arrived in.
  if (type !== 'arc') return type === 'line' ? line : primitive

  const { majorRadius = 0, startAngle = 0, sweepAngle = 0 } = primitive
  const onArc = (angle: number) => ({
    x: line.p1.x + majorRadius * Math.cos(angle),
    y: line.p1.y + majorRadius * Math.sin(angle),
  })
  // Up to here p1 is the centre. With a centre at (100, 50), a radius of 40, a start of 0 and a
  // sweep of π/2, the ends are (140, 50) and (100, 90).
  const ends = { p1: onArc(startAngle), p2: onArc(startAngle + sweepAngle) }
  return { ...line, ...ends, orientation, majorRadius, minorRadius, startAngle, sweepAngle }
}
