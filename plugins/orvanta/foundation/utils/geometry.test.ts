/*
 * Checks the geometry helpers with small figures whose results can be worked out by hand, above
 * all at the limits: ends, edges, parallel lines and vectors of no length.
 */
import { describe, expect, test } from 'vitest'
import * as geometry from './geometry.ts'

// The point 13, 4 lies beyond the end at 10, 0, so the distance is measured to that end: 3 and 4
// give 5.
test.each([
  ['to a line of no length', [0, 5, 0, 0, 0, 0], 5],
  ['to the middle', [5, 3, 0, 0, 10, 0], 3],
  ['to an end', [13, 4, 0, 0, 10, 0], 5],
])('distance %s', (_, [px, py, x1, y1, x2, y2], distance) => {
  expect(geometry.distanceFromPointToSegment(px!, py!, x1!, y1!, x2!, y2!)).toBe(distance)
})

// An end doesn't count as on the line: the second segment starts at the crossing, so its share is
// 0 and `onLine2` is false.
test.each([
  ['crossing', [0, 0, 4, 4, 0, 4, 4, 0], { x: 2, y: 2, onLine1: true, onLine2: true }],
  ['crossing beyond the first', [0, 0, 1, 1, 0, 4, 4, 0], { x: 2, y: 2, onLine1: false, onLine2: true }],
  ['touching at an end', [0, 0, 4, 0, 2, 0, 2, 4], { x: 2, y: 0, onLine1: true, onLine2: false }],
  ['parallel', [0, 0, 1, 0, 0, 1, 1, 1], { x: undefined, y: undefined, onLine1: false, onLine2: false }],
])('segments %s', (_, ends, expected) => {
  const [x1, y1, x2, y2, x3, y3, x4, y4] = ends as [number, number, number, number, number, number, number, number]
  expect(geometry.intersectLineSegments(x1, y1, x2, y2, x3, y3, x4, y4)).toEqual(expected)
})

// With y up, the top must be the larger number. The last case has top 0 and bottom 10, so no point
// can lie inside.
test.each([
  [5, 5, true, true],
  [0, 5, true, false],
  [5, 10, true, false],
  [5, 5, false, false],
])('the point %d, %d with y down %s lies inside: %s', (x, y, isYDown, inside) => {
  expect(geometry.pointInRect(x, y, 0, 0, 10, 10, isYDown)).toBe(inside)
})

describe('angles', () => {
  test('stay within one turn', () => {
    expect(geometry.radianModulo(-Math.PI / 2)).toBeCloseTo(1.5 * Math.PI)
    expect(geometry.radianModulo(5 * Math.PI)).toBeCloseTo(Math.PI)
    // Adding a full turn to so small a negative number rounds to exactly a full turn, which must
    // come out as 0.
    expect(geometry.radianModulo(-Number.MIN_VALUE)).toBe(0)
    expect(() => geometry.radianModulo(Number.NaN)).toThrow('NaN must be a finite number.')
  })

  test.each([
    ['pointOnEllipse', geometry.pointOnEllipse(2, 1, 0), [-2, 0]],
    ['pointOnEllipse', geometry.pointOnEllipse(2, 1, Math.PI), [2, 0]],
    ['rotatePointAroundPoint', geometry.rotatePointAroundPoint(2, 1, Math.PI / 2, 1, 1), [1, 0]],
    ['polarToCartesian', geometry.polarToCartesian(1, 1, 2, Math.PI / 2), [1, 3]],
  ])('%s', (_, [x, y], [expectedX, expectedY]) => {
    expect(x).toBeCloseTo(expectedX!)
    expect(y).toBeCloseTo(expectedY!)
  })
})

test('a vector without length has no direction', () => {
  expect(geometry.normalize(3, 4)).toEqual([0.6, 0.8])
  expect(() => geometry.normalize(0, 0)).toThrow('Cannot normalize null vector.')
})
