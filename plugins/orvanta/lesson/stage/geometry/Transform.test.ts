/*
 * Checks that a Transform survives the way from stored styles and back, replaces unusable values,
 * and maps points between a box and its card. The older centre-based geometry and the reading of
 * mouse and touch positions are checked here too.
 */
import { expect, test } from 'vitest'
import { ComponentStyleHelper } from './ComponentStyleHelper.ts'
import { PointerCoordinates } from './PointerCoordinates.ts'
import { Transform } from './Transform.ts'

/**
 * Sines and cosines leave tiny remainders, so turned points are compared approximately.
 */
const near = (x: number, y: number) => ({ x: expect.closeTo(x), y: expect.closeTo(y) })

test('a stored box is read and written back the same', () => {
  const styles = { left: 10, top: 20, width: 100, height: 50, transform: 'rotate(30deg) scaleX(-1)' }
  const transform = Transform.fromFundaraStyles({ ...styles, left: '10px', transformOrigin: '25% 100%' })
  // The text '10px' comes back as a number, and the origin under its hyphenated key.
  expect(transform.storedStyles).toEqual({ ...styles, 'transform-origin': '25% 100%' })
})

test.each([
  { left: Number.NaN, top: 'high', width: '100%', height: Infinity, transform: 'rotate(NaNdeg)' },
  { left: 1e308, top: '-1e308px', width: '1e99', height: -1e99, transform: 'rotate(1e308deg)' },
])('what is no length, or an endless one, never reaches a style', (broken) => {
  const { cssStyles } = Transform.fromFundaraStyles({ ...broken, 'transform-origin': 'nowhere' })
  // An origin of 'nowhere' parses to NaN, which the constructor replaces with 0.5.
  expect(cssStyles).toEqual({ left: 0, top: 0, width: 10, height: 10, transform: '', transformOrigin: '50% 50%' })
})

test('turning and flipping a copy leave the source, and a full turn is none', () => {
  const source = new Transform({ w: 12, h: 12, y: -30, oy: 0 })
  const copy = source
    .clone()
    .rotate(1.5 * Math.PI)
    .rotate(Math.PI / 2)
    .scale(-1, 1)
  // 270 and 90 degrees add up to a full turn, so no rotate step is written.
  expect(copy.cssStyles.transform).toBe('scaleX(-1)')
  // `rotate` and `scale` change the object they are called on, hence the clone.
  expect(source).toMatchObject({ x: 0, ox: 0.5, sx: 1, rangle: 0 })
})

test('a point is flipped, then turned about the origin, and found again', () => {
  const transform = new Transform({ x: 100, y: 100, w: 40, h: 20, ox: 0, oy: 0, sx: -1, rangle: Math.PI / 2 })
  // The flip takes (40, 20) to (-40, 20), the quarter turn makes that (-20, -40), and the origin
  // at (100, 100) is added.
  expect(transform.toCard({ x: 40, y: 20 })).toEqual(near(80, 60))
  expect(transform.fromCard({ x: 80, y: 60 })).toEqual(near(40, 20))
  expect(transform.rect.BL).toEqual(near(-20, 0))
})

test.each([
  ['a size factor grows from the corner', 2, 'translate(110 70) rotate(0) scale(2 2) translate(-50 -25)'],
  ['a flip stays in the box', -1, 'translate(60 45) rotate(0) scale(-1 -1) translate(-50 -25)'],
])('in SVG %s', (_, factor, text) => {
  // The first shift is 10 + 50 * 2 = 110 for the factor 2, but 10 + 50 = 60 for the flip, as only
  // the factor's absolute value counts.
  expect(new Transform({ x: 10, y: 20, w: 100, h: 50 }).scale(factor, factor).svgTransform).toBe(text)
})

test.each([
  [
    { left: 10, top: 20, width: 100, height: 50, transform: 'rotate(45deg) scaleX(-1)' },
    { w: 100, h: 50, x: 60, y: 45, angle: 45, flipX: true, flipY: false },
  ],
  [
    { width: '50%', height: '100%' },
    { w: 390, h: 560, x: 205, y: 300, angle: 0, flipX: false, flipY: false },
  ],
])('older screens get %j by its centre', (styles, geometry) => {
  const container = { width: 800, height: 600 }
  // Percentages are of the container less the offset on both sides: (800 - 2 * 10) / 2 = 390,
  // whose centre lies at 10 + 195 = 205.
  expect(ComponentStyleHelper.toComponentStyles({ styles }, container, { x: 10, y: 20 })).toEqual(geometry)
})

test("an element's offset counts for the mouse alone", () => {
  const at = { pageX: 300, pageY: 200 }
  const element = { offsetLeft: 100, offsetTop: 50 }
  const touch = { type: 'touchmove', changedTouches: [{ identifier: 0, ...at }] }
  expect(PointerCoordinates.evtToXY({ type: 'mousemove', ...at }, undefined, element)).toEqual({ x: 200, y: 150 })
  expect(PointerCoordinates.evtToXY(touch, 0, element)).toEqual({ x: 300, y: 200 })
  // An unknown identifier gives false, not undefined.
  expect(PointerCoordinates.getTouchFromIdentifier(touch, 3)).toBe(false)
})
