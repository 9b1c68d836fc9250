/*
 * Checks the arithmetic and rounding of resizeWheel and moveWheel, and what each does when numbers
 * are missing.
 */
import { expect, test } from 'vitest'
import { moveWheel, resizeWheel } from './wheelBounds.ts'

const wheel = { x: 100, y: 200, width: 90, height: 90 }

// From 90 to 250 the wheel grows by 160: half of it goes to the left, 100 - 80 = 20, and all of it
// upwards, 200 - 160 = 40.
test.each([
  ['keeps its centre and bottom edge', [250, 250], {}, { x: 20, y: 40, width: 250, height: 250 }],
  ['takes a 0 for no place', [250, 250], { x: 0, y: 0 }, { x: 20, y: 40, width: 250, height: 250 }],
  ['goes where it is told', [350, 559.6], { x: 10.4, y: 20.5 }, { x: 10, y: 21, width: 350, height: 560 }],
  ['stays without a size', undefined, { x: 10, y: 20 }, undefined],
  ['stays without a number', [Number.NaN, 90], {}, undefined],
] as const)('the wheel %s', (_, size, position, bounds) => {
  // `as const` makes the sizes readonly, so a copy is passed, and undefined stays undefined.
  expect(resizeWheel(wheel, size && [...size], position)).toEqual(bounds)
})

test('a dragged wheel without a place stands in the corner with its ring', () => {
  expect(moveWheel()).toEqual({ x: 0, y: 0, width: 250, height: 250 })
  // Each number falls back on its own: 5.5 rounds to 6, while NaN becomes 0.
  expect(moveWheel([90, 90], { x: 5.5, y: Number.NaN })).toEqual({ x: 6, y: 0, width: 90, height: 90 })
})
