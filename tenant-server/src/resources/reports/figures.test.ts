/*
 * Pins down how `delta` and `discrimination` round, with small cases worked by hand.
 */
import { expect, test } from 'vitest'
import { delta, discrimination } from './figures.ts'

// 7 after 8 is -12.5 percent, and the half goes away from zero to -13.
test.each([
  [7, 8, -13],
  [9, 8, 13],
  [5, 0, 100],
  [0, 0, 0],
  [999, 1000, 0],
])('%i after %i is a change of %i percent', (count, comparison, percent) => {
  expect(delta(count, comparison)).toBe(percent)
})

// Six takers make groups of two, as 27 percent is 1.62. One of the first two was right and none of
// the last two, hence 0.5.
test.each([
  ['+--', null],
  ['-+++', -1],
  ['+-+---', 0.5],
  ['++-++++--+', 0.33],
])('takers who did %s, strongest first, discriminate by %s', (marks, value) => {
  expect(discrimination([...marks].map((mark) => mark === '+'))).toBe(value)
})
