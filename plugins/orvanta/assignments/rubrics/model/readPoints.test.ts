/*
 * Pins down how typed text becomes whole points: fractions are cut off, text without a number
 * gives 0, and huge numbers stop at a million.
 */
import { expect, test } from 'vitest'
import { readPoints } from './readPoints.ts'

test.each([
  ['4 pts', 4],
  ['4p', 4],
  ['max. 10', 10],
  ['3.5', 3],
  ['3,5', 3],
  ['-2', -2],
  ['1,000 points', 1000],
  ['٤', 4],
  ['', 0],
  ['four', 0],
  ['99999999999', 1_000_000],
])('%j are %i points', (typed, points) => {
  expect(readPoints(typed)).toBe(points)
})
