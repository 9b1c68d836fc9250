/*
 * Tests how points are placed along the line and how slots are spread below it. The first table
 * compares item, label and ratio as one string, so a wrong order fails too.
 */
import { expect, test } from 'vitest'
import { toStoredDate } from '../../document/storedDates.ts'
import { placeOnTimeline, spreadSlots } from './timelinePoints.ts'

/**
 * Without a label the expected name is that of the time, as in 1900. Jazz shows that a label wins.
 */
const at = (item: string, storedTime: string, label = '') => ({ item, storedTime, label })
const [early, middle, late] = [
  at('a', toStoredDate(1900)),
  at('b', toStoredDate(1925), 'Jazz'),
  at('c', toStoredDate(2000)),
]

test.each([
  ['in proportion to their years', 'YEAR', [late, early, middle], ['a 1900 0', 'b Jazz 0.25', 'c 2000 1']],
  [
    'evenly when the years are equal',
    'YEAR',
    [at('a', toStoredDate(1969, 7)), at('b', toStoredDate(1969))],
    ['a 1969 0', 'b 1969 1'],
  ],
  [
    'by days',
    'DATE',
    [21, 16, 20].map((day) => at('x', toStoredDate(1969, 7, day))),
    ['x July 16, 1969 0', 'x July 20, 1969 0.8', 'x July 21, 1969 1'],
  ],
  [
    'evenly in row order by labels',
    'LABEL',
    [late, middle, early].map((row) => ({ ...row, label: 'L' })),
    ['c L 0', 'b L 0.5', 'a L 1'],
  ],
] as const)('points lie %s', (_, mode, rows, points) => {
  // The table is readonly through `as const`, so the rows are copied into a plain array.
  expect(placeOnTimeline([...rows], mode).map(({ item, label, ratio }) => `${item} ${label} ${ratio}`)).toEqual(points)
})

test.each([2, 5, 6, 10])('%i slots stay inside the width and off each other', (count) => {
  const { slotWidth, places, rowCount } = spreadSlots(count, 748, 130, 14)
  // Five slots get 762 / 5 - 14 = 138.4 each, enough for one row. Six would get 113, less than
  // 130, and need two.
  expect(rowCount).toBe(count > 5 ? 2 : 1)
  expect(places.at(-1)!.x + slotWidth / 2).toBeCloseTo(374)
  // The slot at index rowCount is the next one in the first slot's own row.
  expect(places[rowCount]!.x - places[0]!.x - slotWidth).toBeCloseTo(14)
})
