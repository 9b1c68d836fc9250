/*
 * Pins down rounding by powers of ten, the tolerance of equiv and the refusal of values that
 * aren't finite.
 */
import { expect, test } from 'vitest'
import { ceil, equiv, floor, forceReal, reciprocal, round, sum } from './numbers.ts'

// 1.005 at -2 is shifted to 100.5, rounded to 101 and shifted back to 1.01. Math.round takes
// halves upwards, hence -2 for -2.5.
test.each([
  [round, 1.005, -2, 1.01],
  [round, 1234.5678, 2, 1200],
  [round, -2.5, undefined, -2],
  [round, 1e-7, -7, 1e-7],
  [round, 1.5, 0.5, Number.NaN],
  [floor, -1.55, -1, -1.6],
  [ceil, 1.01, -1, 1.1],
])('%o of %d at the power %s is %d', (rounding, value, exponent, expected) => {
  expect(rounding(value, exponent)).toBe(expected)
})

test('equal means within a tolerance, which is never 0', () => {
  expect([equiv(1, 1.0009), equiv(1, 1.0011), equiv(1, 1.5, 0), equiv(1, 1.5, 1)]).toEqual([true, false, false, true])
})

test('what is no finite number is refused', () => {
  expect(() => forceReal('1')).toThrow('1 must be a number.')
  expect(() => sum([1, Number.NaN])).toThrow('NaN must be a number.')
  expect(() => reciprocal(Number.POSITIVE_INFINITY)).toThrow()
  // Its reduce has no start value, so an empty list throws.
  expect(() => sum([])).toThrow()
  expect(reciprocal(3, 2)).toBe(0.33)
})
