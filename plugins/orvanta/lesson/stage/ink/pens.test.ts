/*
 * Feeds made-up pointer places to the pens and to a Brush, and compares the ink that comes out.
 * The pens are driven bare, with a callback that collects their segments in the order of
 * reporting. The Brush is judged by its tip while it moves and by the component that finish
 * returns, whose first group holds the segments.
 */
import { expect, test } from 'vitest'
import { Brush } from './Brush.ts'
import type { PenAttributes } from './penAttributes.ts'
import { ArcPen, FinePen, type Pen, type PenPoint } from './pens.ts'
import { type InkPoint, shortPoint, sweepOf } from './strokes.ts'

const at = (x: number, y: number) => ({ x, y })
const onArc = (rangle: number) => ({ arc: true as const, center: at(0, 0), radius: 10, rangle })
const arc = (from: number, to: number, center = at(0, 0)) => ({ center, radius: 10, angles: [from, to] })
const straight: PenPoint = { arc: true, points: [at(0, 0), at(9, 9)] }

// Each expected entry is a pair of isFirst and data. In the compass row the press at 0.5 reports
// nothing, so the first arc starts and ends at -0.2. The arc after that must be able to end at 0
// and the next one to start there, so an angle of 0 may not be taken for a missing one.
test.each<[string, new (report: Pen['onSegmentAdded']) => Pen<never>, PenPoint[], unknown[]]>([
  ['a fine tap leaves a dash', FinePen, [at(10, 10), at(10, 10)], [[true, [at(10, 10), at(10, 15)]]]],
  [
    'a fine stroke has a piece for each move and the release',
    FinePen,
    [at(0, 0), at(1, 0), at(2, 0)],
    [
      [true, [at(0, 0), at(1, 0)]],
      [false, [at(1, 0), at(2, 0)]],
    ],
  ],
  [
    'a compass chains its arcs, also through the angle 0',
    ArcPen,
    [0.5, -0.2, 0, 0.2, 0.2].map(onArc),
    [
      [true, arc(-0.2, -0.2)],
      [false, arc(-0.2, 0)],
      [false, arc(0, 0.2)],
      [false, arc(0.2, 0.2)],
    ],
  ],
  ['a compass that never moved marks a little lower', ArcPen, [onArc(1), onArc(1)], [[true, arc(1, 1, at(0, 5))]]],
  [
    'a protractor draws its line at press and release',
    ArcPen,
    [straight, straight],
    [
      [false, straight.points],
      [true, straight.points],
    ],
  ],
])('%s', (_, Algorithm, points, expected) => {
  const reported: unknown[] = []
  const pen = new Algorithm((isFirst, _kind, data) => reported.push([isFirst, data])) as Pen
  // The first point is the press and the last the release, so a row of two points has no move
  // between them.
  pen.penDown(points[0]!)
  for (const point of points.slice(1, -1)) pen.penMove(point)
  pen.penUp(points.at(-1)!)
  expect(reported).toEqual(expected)
})

/**
 * Samples a segment as a quadratic curve. With two points the second also serves as the third,
 * which gives a straight line between them.
 */
const curveThrough = ([a, b, c = b]: InkPoint[]): InkPoint[] =>
  Array.from({ length: 33 }, (_, step) => {
    const along = (axis: 'x' | 'y') => {
      const part = step / 32
      return (1 - part) ** 2 * a![axis] + 2 * part * (1 - part) * b![axis] + part ** 2 * c![axis]
    }
    return at(along('x'), along('y'))
  })

const pen: PenAttributes = { mode: 'PEN', fill: '#000', width: 2, fine: 0, opacity: 1 }

test('the ordinary pen is at the newest point after every move, without a gap, and thins when it is quick', () => {
  const brush = new Brush(pen, at(0, 0))
  for (const point of [at(2, 1), at(4, 5), at(100, 5), at(200, 80), at(300, 0)]) {
    brush.moveTo(point)
    expect(brush.tip[0]!.points!.at(-1)).toEqual(point)
  }
  const { points: segments } = brush.finish(at(310, 0)).blob.__groups[0]!
  const [starts, ends] = [segments.map(({ points }) => points![0]), segments.map(({ points }) => points!.at(-1))]
  // Shifted by one, both lists agree only if each segment starts exactly where the one before
  // ended.
  expect([...starts, at(310, 0)]).toEqual([at(0, 0), ...ends])
  // By DefaultPen's own sums at a width of 2, these steps bring it from 2 down to 1.5.
  expect(segments.at(-1)!.radius).toBeLessThan(segments[0]!.radius!)
})

test.each<[string, (part: number) => InkPoint]>([
  ['small letters', (part) => at(part * 60, 5 * Math.sin(part * 40))],
  ['a wide curve', (part) => at(80 * Math.cos(part * 6), 80 * Math.sin(part * 6))],
  ['a sharp corner', (part) => at(part * 100, Math.abs(part - 0.5) * 400)],
  ['a line that goes back on itself', (part) => at(100 * Math.sin(part * 9), part)],
])('what a fast pen reports becomes few pieces that run just where it was: %s', (_, placeAt) => {
  const places = Array.from({ length: 400 }, (_, index) => placeAt(index / 399))
  const brush = new Brush(pen, places[0]!)
  for (const place of places) brush.moveTo(place)
  const { points: segments } = brush.finish().blob.__groups[0]!
  expect(segments.length).toBeLessThan(80)
  const drawn = segments.flatMap(({ points }) => curveThrough(points!))
  const distance = (from: InkPoint, others: InkPoint[]) =>
    Math.min(...others.map(({ x, y }) => Math.hypot(x - from.x, y - from.y)))
  // Measured both ways, since missing ink shows only in the first distance and stray ink only in
  // the second. On the wide curve neighbouring places lie about 1.2 apart, so a tolerance of 1
  // allows for the gaps between them.
  expect(Math.max(...places.map((place) => distance(place, drawn)))).toBeLessThan(1)
  expect(Math.max(...drawn.map((place) => distance(place, places)))).toBeLessThan(1)
  expect([segments[0]!.points![0], segments.at(-1)!.points!.at(-1)]).toEqual(
    [places[0]!, places.at(-1)!].map(shortPoint),
  )
})

test('a highlighter is a highlight of one width, however quick', () => {
  const brush = new Brush({ ...pen, mode: 'HIGHLIGHTER', width: 5, opacity: 0.5 }, at(0, 0))
  for (const x of [1, 200, 400]) brush.moveTo(at(x, 0))
  const { type, blob } = brush.finish()
  // A set of one number means that going from a step of 1 to steps of about 200 left the width
  // alone.
  expect([type, new Set(blob.__groups[0]!.points.map(({ radius }) => radius))]).toEqual(['highlight', new Set([15])])
})

test.each([
  ['VERTICAL', { left: 10, top: 20, width: 0, height: 70 }],
  ['HORIZONTAL', { left: 10, top: 20, width: 50, height: 0 }],
] as const)('a %s stroke keeps to the axis of its first point', (style, box) => {
  const brush = new Brush(pen, at(10, 20), style)
  brush.moveTo(at(30, 50))
  expect(brush.finish(at(60, 90)).styles).toEqual(box)
})

test('an arc across the half turn is a short one, and has a point for the recognition to read', () => {
  const brush = new Brush({ ...pen, arc: true, fine: 2 }, onArc(3))
  brush.moveTo(onArc(3.1))
  const { styles, blob } = brush.finish(onArc(-3.1))
  const last = blob.__groups[0]!.points.at(-1)!
  // From 3.1 to -3.1 the plain difference is -6.2, but the shorter way is about 0.083. The long
  // way round would make the box about 20 wide.
  expect(sweepOf(last.angles!)).toBeCloseTo(2 * Math.PI - 6.2)
  expect([last.points!.length, styles.width < 1]).toEqual([1, true])
})
