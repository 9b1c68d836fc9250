/*
 * Checks the number of intervals and the start of the last one where calendars are awkward: clock
 * changes, zones at half hours, weeks and months of uneven fit.
 */
import { expect, test } from 'vitest'
import type { Unit } from '../../../contract/reports.ts'
import { listIntervals } from './intervals.ts'
import { toPeriod } from './period.ts'

// In Santiago the clocks skip midnight on 5 September, so that day starts at 01:00 local time,
// which is 04:00Z. In New York the period ends at the very moment a week starts, and that third
// week still counts.
test.each<[string, Unit, string, string, string, number, string]>([
  ['a short day', 'HOUR', 'Europe/Berlin', '2027-03-27T23:00Z', '2027-03-28T21:59:59Z', 23, '2027-03-28T21:00Z'],
  ['a long day', 'HOUR', 'Europe/Berlin', '2027-10-30T22:00Z', '2027-10-31T22:59:59Z', 25, '2027-10-31T22:00Z'],
  ['hours at half past', 'HOUR', 'Asia/Kolkata', '2027-03-01T10:00Z', '2027-03-01T11:00Z', 2, '2027-03-01T10:30Z'],
  [
    'a day without midnight',
    'DAY',
    'America/Santiago',
    '2027-09-04T12:00Z',
    '2027-09-05T12:00Z',
    2,
    '2027-09-05T04:00Z',
  ],
  ['weeks from Sunday', 'WEEK', 'America/New_York', '2027-03-13T12:00Z', '2027-03-21T04:00Z', 3, '2027-03-21T04:00Z'],
  ['months from a 31st', 'MONTH', 'Europe/Berlin', '2027-01-31T12:00Z', '2027-04-30T21:59:59Z', 4, '2027-03-31T22:00Z'],
])('%s', (_, unit, timeZone, start, end, count, lastStart) => {
  const intervals = listIntervals(toPeriod(Date.parse(start), Date.parse(end)), unit, { timeZone, firstDayOfWeek: 0 })
  // The last start is compared too, since a drift would add up by then while the count might still
  // be right.
  expect([intervals.length, intervals.at(-1)?.from]).toEqual([count, Date.parse(lastStart)])
})
