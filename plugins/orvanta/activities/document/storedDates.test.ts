/*
 * Checks that a stored day is read as the same calendar day, wherever it was typed.
 */
import { expect, test } from 'vitest'
import { readStoredDate } from './storedDates.ts'

// Midnight at UTC-10 is 10:00 UTC; 13 hours more make 23:00, still 20 July.
test.each([-10, -7, 0, 5.5, 13])('a day that was typed at UTC%f is the same day here', (hours) => {
  const read = readStoredDate(String(Date.UTC(1969, 6, 20) - hours * 3_600_000))!
  expect([read.getFullYear(), read.getMonth(), read.getDate()]).toEqual([1969, 6, 20])
})

test('of a day that was typed here, nothing is guessed', () => {
  for (const month of [0, 6]) {
    const typed = new Date(1994, month, 20)
    expect(readStoredDate(String(typed.getTime()))).toEqual(typed)
  }
})
