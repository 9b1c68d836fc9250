import {
  boundsOf,
  distance,
  distanceToSegment,
  lengthOf,
  type Pair,
  resample,
  type Stroke,
} from '#common/shell/recognition/strokes.ts'
import type { Primitive } from '#lesson/model/Component.ts'

export interface ShapeCandidate {
  model: 'line' | 'arrow' | 'triangle' | 'polygon' | 'arc' | 'square' | 'rectangle' | 'circle' | 'ellipse'
  primitives: Primitive[]
}

const SMALLEST = 12
const POINTS = 96
const MOST_CORNERS = 8
/** As shares of a drawing's diagonal: the gap that still closes it, what makes a corner, and how far a hand may stray. */
const GAP = 0.22
const BEND = 0.05
const STRAY = 0.03
/** In radians: a smaller turn is no corner, and a side that leans less counts as upright. */
const LEAST_TURN = 0.45
const LEAN = 0.22
/** Sides that differ less are meant to be the same. */
const ALIKE = 1.22

/** The shape that one stroke stands for, if any. */
export function recogniseShape(stroke: Stroke): ShapeCandidate | undefined {
  const { width, height } = boundsOf([stroke])
  const size = Math.hypot(width, height)
  if (stroke.length < 2 || size < SMALLEST) return undefined
  const points = resample(stroke, lengthOf(stroke) / POINTS)
  const loop = closeLoop(points, size)
  return loop ? readLoop(loop, size) : readOpenStroke(points, size)
}

/** The stroke up to where it comes nearest to its start again; a hand often goes a little further. */
function closeLoop(points: Stroke, size: number): Stroke | undefined {
  const from = Math.floor(points.length * 0.7)
  const gaps = points.slice(from).map((point) => distance(point, points[0]!))
  const gap = Math.min(...gaps)
  return gap < GAP * size ? points.slice(0, from + gaps.indexOf(gap) + 1) : undefined
}

function readLoop(loop: Stroke, size: number): ShapeCandidate | undefined {
  const corners = findCorners(loop, size)
  const sides = corners.map((corner, place): [Pair, Pair] => [corner, corners[(place + 1) % corners.length]!])
  const isPolygon = corners.length >= 3 && corners.length <= MOST_CORNERS && areSharp(corners, loop)
  const offPolygon = isPolygon
    ? mean(loop.map((point) => Math.min(...sides.map((side) => distanceToSegment(point, ...side)))))
    : Infinity
  const offEllipse = distanceToEllipse(loop)
  if (Math.min(offPolygon, offEllipse) > STRAY * size) return undefined

  const { x, y, width, height } = boundsOf([loop])
  const isEven = Math.max(width, height) < ALIKE * Math.min(width, height)
  if (offEllipse < offPolygon) {
    const radii = { majorRadius: Math.max(width, height) / 2, minorRadius: Math.min(width, height) / 2 }
    const whole = { ...arc([x, y], 0, 0, 2 * Math.PI), ...radii, orientation: width < height ? Math.PI / 2 : 0 }
    return { model: isEven ? 'circle' : 'ellipse', primitives: [whole] }
  }
  const primitives = sides.map((side) => line(...side))
  if (corners.length === 3) return { model: 'triangle', primitives }
  const isUpright = corners.length === 4 && sides.every((side) => Math.abs(Math.sin(2 * heading(...side))) < 2 * LEAN)
  return { model: isUpright ? (isEven ? 'square' : 'rectangle') : 'polygon', primitives }
}

function readOpenStroke(points: Stroke, size: number): ShapeCandidate | undefined {
  const [start, end] = [points[0]!, points.at(-1)!]
  const strays = points.map((point) => distanceToSegment(point, start, end))
  const isDirect = lengthOf(points) < 1.2 * distance(start, end)
  if (isDirect && Math.max(...strays) < BEND * size) return { model: 'line', primitives: [line(start, end)] }

  // An arrow's head follows its shaft in the same stroke, and stays behind the tip.
  const [, tip = end, ...head] = simplify(points, BEND * size)
  const shaft = distance(start, tip)
  const isBarb = (point: Pair) => distance(point, tip) < 0.45 * shaft && distance(point, start) < 1.08 * shaft
  if (head.length >= 2 && head.every(isBarb))
    return { model: 'arrow', primitives: [{ ...line(start, tip), p2Decoration: 'arrow' }] }
  return readArc(points, size)
}

/** Along the circle through its ends and its middle. */
function readArc(points: Stroke, size: number): ShapeCandidate | undefined {
  const start = points[0]!
  const [[ax, ay], [bx, by]] = [points[points.length >> 1]!, points.at(-1)!].map(
    ([x, y]): Pair => [x - start[0], y - start[1]],
  ) as [Pair, Pair]
  const [a, b, twice] = [ax * ax + ay * ay, bx * bx + by * by, 2 * (ax * by - ay * bx)]
  const centre: Pair = [start[0] + (by * a - ay * b) / twice, start[1] + (ax * b - bx * a) / twice]
  const radius = distance(centre, start)
  const stray = mean(points.map((point) => Math.abs(distance(point, centre) - radius)))
  const steps = points.slice(1).map((point, place) => turn(heading(centre, points[place]!), heading(centre, point)))
  const sweep = steps.reduce((sum, step) => sum + step, 0)
  const isSteady = lengthOf(points) < 1.25 * radius * Math.abs(sweep) && Math.abs(sweep) < 2 * Math.PI
  if (!(stray < STRAY * size && isSteady)) return undefined
  return { model: 'arc', primitives: [arc(centre, radius, heading(centre, start), sweep)] }
}

/** Begins at the point farthest from the middle, which is a corner wherever the hand began. */
function findCorners(loop: Stroke, size: number): Pair[] {
  const { x, y } = boundsOf([loop])
  const reaches = loop.map((point) => distance(point, [x, y]))
  const first = reaches.indexOf(Math.max(...reaches))
  const corners = simplify([...loop.slice(first), ...loop.slice(0, first + 1)], BEND * size).slice(1)
  for (let place = corners.length - 1; place >= 0 && corners.length > 3; place--) {
    const [before, corner, after] = [corners.at(place - 1)!, corners[place]!, corners[(place + 1) % corners.length]!]
    const isStraight = Math.abs(turn(heading(before, corner), heading(corner, after))) < LEAST_TURN
    if (isStraight || distance(before, corner) < 2 * BEND * size) corners.splice(place, 1)
  }
  return corners
}

/** Enough corners come near any curve, but only a polygon does most of its turning at them. */
function areSharp(corners: Pair[], loop: Stroke): boolean {
  const turns = corners.map((corner) => {
    const place = loop.indexOf(corner)
    return Math.abs(turn(heading(loop.at(place - 3)!, corner), heading(corner, loop[(place + 3) % loop.length]!)))
  })
  return mean(turns) * turns.length > 1.1 * Math.PI
}

/** The fewest of its points whose connection stays within the tolerance of the way. */
function simplify(points: Stroke, tolerance: number): Stroke {
  const [start, end] = [points[0]!, points.at(-1)!]
  const strays = points.map((point) => distanceToSegment(point, start, end))
  const farthest = strays.indexOf(Math.max(...strays))
  if (strays[farthest]! <= tolerance) return [start, end]
  const before = simplify(points.slice(0, farthest + 1), tolerance)
  return [...before.slice(0, -1), ...simplify(points.slice(farthest), tolerance)]
}

/** How far the loop is, on average, from the ellipse that lies in it along its own axes. */
function distanceToEllipse(loop: Stroke): number {
  const { x, y } = boundsOf([loop])
  const moment = (of: (dx: number, dy: number) => number) => mean(loop.map((point) => of(point[0] - x, point[1] - y)))
  const tilt =
    Math.atan2(
      moment((dx, dy) => 2 * dx * dy),
      moment((dx, dy) => dx * dx - dy * dy),
    ) / 2
  const [cos, sin] = [Math.cos(tilt), Math.sin(tilt)]
  const upright = loop.map(([px, py]): Pair => [px * cos + py * sin, py * cos - px * sin])
  const box = boundsOf([upright])
  return mean(
    upright.map(([px, py]) => {
      const [u, v] = [(px - box.x) / (box.width / 2 || 1), (py - box.y) / (box.height / 2 || 1)]
      const reach = Math.hypot(u, v)
      const slope = Math.hypot(u / (box.width / 2 || 1), v / (box.height / 2 || 1)) / reach
      return Math.abs(reach - 1) / slope || 0
    }),
  )
}

const toPoint = ([x, y]: Pair) => ({ x, y })
const PLAIN = { p1Decoration: 'none', p2Decoration: 'none' }

const line = (from: Pair, to: Pair): Primitive => ({ type: 'line', p1: toPoint(from), p2: toPoint(to), ...PLAIN })

/** An arc's points are its centre. */
function arc(centre: Pair, radius: number, startAngle: number, sweepAngle: number): Primitive {
  const radii = { majorRadius: radius, minorRadius: radius }
  return { ...line(centre, centre), type: 'arc', orientation: 0, ...radii, startAngle, sweepAngle }
}

const heading = (from: Pair, to: Pair) => Math.atan2(to[1] - from[1], to[0] - from[0])
const turn = (from: number, to: number) => Math.atan2(Math.sin(to - from), Math.cos(to - from))
const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
