/*
 * Checks that rowsInView rounds outward to steps of 24: a list top at 100 gives rows 0 to 48.
 */
import { expect, test } from 'vitest'
import { rowsInView } from './RowWindow.tsx'

test.each([
  ['at the top', 100, { start: 0, end: 48 }],
  ['below what is seen', 5000, { start: 0, end: 24 }],
  ['far down', -50_000, { start: 864, end: 936 }],
])('%s of the list', (_, listTop, rows) => {
  expect(rowsInView(listTop, 56, 800)).toEqual(rows)
})
