/*
 * Runs strokes made from corner lists and ellipses through the shape reader, and through the
 * eraser that decides which ink is left. The table roughens its strokes first, while the later
 * tests use exact ones, so that centres and ends can be compared with numbers. Where stored ink
 * matters, strokes are wrapped as annotations, either by the real brush or by a small helper here.
 */
import { expect, test } from 'vitest'
import { type Pair, resample, type Stroke } from '#common/shell/recognition/strokes.ts'
import { Brush } from '#lesson/stage/ink/Brush.ts'
import { convertAnnotations, visibleStrokes } from './annotations.ts'
import { recogniseShape } from './recogniseShape.ts'
import { curve, wobble } from './testing.ts'

/** From pairs such as "0,0 100,0". */
const through = (corners: string): Stroke => corners.split(' ').map((pair) => pair.split(',').map(Number) as Pair)
/**
 * Each point moves by at most 2.5 units along either axis. The tap thus stays within 5 by 8, a
 * diagonal of about 9.4, which is below the 12 that a shape needs.
 */
const drawn = (stroke: Stroke) => wobble(resample(stroke, 6), 2.5)

test.each<[string, Stroke, string | undefined, number?]>([
  ['a line', through('0,0 300,120'), 'line', 1],
  ['a level line', through('0,0 200,0'), 'line', 1],
  ['an arrow', through('0,100 300,100 260,70 300,100 260,130'), 'arrow', 1],
  ['a square', through('0,0 200,0 200,190 0,190 0,0'), 'square', 4],
  ['a square begun in a side, and left open', through('80,0 200,0 200,200 0,200 0,0 50,0'), 'square', 4],
  ['a rectangle drawn beyond its start', through('0,0 320,0 320,120 0,120 0,0 60,0'), 'rectangle', 4],
  ['a tilted rectangle', through('100,0 340,140 280,244 40,104 100,0'), 'polygon', 4],
  ['a triangle', through('100,0 220,180 0,170 100,0'), 'triangle', 3],
  ['a pentagon', curve([0, 0], [120, 120]).filter((_, step) => step % 12 === 0), 'polygon', 5],
  ['a hexagon', curve([0, 0], [160, 160]).filter((_, step) => step % 10 === 0), 'polygon', 6],
  ['a circle', curve([0, 0], [100, 92], 1, 7.6), 'circle', 1],
  ['a small circle', curve([0, 0], [40, 40]), 'circle', 1],
  ['an ellipse', curve([0, 0], [180, 70]), 'ellipse', 1],
  ['half a circle', curve([0, 0], [100, 100], 0, -Math.PI), 'arc', 1],
  ['a zigzag', through('0,0 60,150 120,0 180,150 240,0'), undefined],
  [
    'a scrawl that ends where it began',
    [...curve([0, 0], [100, 80]), ...curve([60, 0], [40, 30]), ...curve([20, 0], [80, 120])],
    undefined,
  ],
  ['a tap', through('0,0 0,3'), undefined],
])('%s', (_, stroke, model, primitives) => {
  const shape = recogniseShape(drawn(stroke))
  // Rows without a shape leave out the count, so both lists then hold undefined twice.
  expect([shape?.model, shape?.primitives.length]).toEqual([model, primitives])
})

test('an arc is told by its centre and the way it was drawn, and an arrow points where the hand went', () => {
  // Zero digits allow an error below 0.5; the minus one used for the arrow's tip allows one below
  // 5.
  const near = (value: number) => expect.closeTo(value, 0)
  expect(recogniseShape(curve([300, 200], [100, 100], Math.PI, 0))?.primitives).toMatchObject([
    { type: 'arc', p1: { x: near(300), y: near(200) }, majorRadius: near(100), sweepAngle: near(-Math.PI) },
  ])
  expect(recogniseShape(through('300,0 0,0 30,20 0,0 30,-20'))?.primitives).toMatchObject([
    { p1: { x: 300 }, p2: { x: expect.closeTo(0, -1) }, p2Decoration: 'arrow' },
  ])
})

// At 16 by 14.8 units the diagonal is about 21.8, so the ends must come within 0.22 of that, some
// 4.8 units, to close the loop.
test.each([0.5, 1, 2])('a pen’s small circle is still one as it is stored, with a place every %s units', (step) => {
  const places = resample(curve([100, 100], [8, 7.4], 1, 7.6), step).map(([x, y]) => ({ x, y }))
  const brush = new Brush({ mode: 'PEN', fill: '#000', width: 2, fine: 0, opacity: 1 }, places[0]!)
  for (const place of places) brush.moveTo(place)
  expect(recogniseShape(convertAnnotations([brush.finish()]).flat())?.model).toBe('circle')
})

function annotation(stroke: Stroke, pen: { fill?: string; fine?: number }) {
  const point = (place: number) => ({ x: stroke[place]![0], y: stroke[place]![1] })
  // Each point opens a segment that runs to the next, and the last one's runs to itself. Three
  // points give 0-1, 1-2 and 2-2, so taking the first point of each segment returns the whole
  // stroke.
  const points = stroke.map((_, place) => ({ points: [point(place), point(Math.min(place + 1, stroke.length - 1))] }))
  return { blob: { __groups: [{ ...pen, points }] } }
}

test('the eraser takes the ink beneath it out of what is read, and is no writing itself', () => {
  const [early, late] = ['0,0 50,0 100,0', '0,5 100,5'].map((way) => annotation(through(way), { fill: 'black' }))
  const eraser = annotation(through('50,-30 50,30'), { fine: 20 })
  expect(convertAnnotations([early!])).toEqual([through('0,0 50,0 100,0')])
  // A width of 20 reaches 10 to either side of x 50, which takes 40 to 60 and leaves ends at 39
  // and 61. The late stroke lies above the eraser and stays whole.
  const ends = visibleStrokes([early!, eraser, late!]).map((stroke) => [stroke[0]![0], stroke.at(-1)![0]])
  expect(ends).toEqual([
    [0, 39],
    [61, 100],
    [0, 100],
  ])
})

test('words are read at once, however much was erased below them', () => {
  const words = Array.from({ length: 30 }, (_, at) => annotation(curve([40 * at, 50], [15, 30]), { fill: 'black' }))
  const sweep = resample(through('0,300 600,300 0,340 600,340'), 10)
  const erasing = Array.from({ length: 200 }, () => annotation(sweep, { fine: 40 }))
  const start = performance.now()
  expect(visibleStrokes([...words, ...erasing])).toEqual(convertAnnotations(words))
  // The words end at y 80 and the erasers begin at 280, so the strokes would come out the same
  // without the comparison of boxes; only the time tells whether it spares the work point by
  // point.
  expect(performance.now() - start).toBeLessThan(5000)
})
