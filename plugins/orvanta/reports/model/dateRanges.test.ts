/*
 * Checks the presets, units, labels and moved spans against a fixed moment, so that the results
 * don't depend on the day of the run. Times are written as local dates and turned into
 * milliseconds by `at` and `endOf`.
 */
import { beforeAll, expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { root } from '#strings/root.ts'
import { createDateRangeLabel, getDateRange, getDateRangeUnits, moveEnd, moveStart } from './dateRanges.ts'
import type { DateRangeName } from './REPORT_CONSTANTS.ts'

const at = (text: string) => +dayjs(text)
const endOf = (day: string) => at(`${day} 23:59:59.999`)
/**
 * A Friday, so last week runs from Sunday the 18th to Saturday the 24th.
 */
const NOW = at('2027-04-30 10:00')

beforeAll(() => void Object.assign(lang, root))

test.each<[DateRangeName, string, number, string, number]>([
  ['YESTERDAY', '2027-04-29', endOf('2027-04-29'), '2027-04-28', endOf('2027-04-28')],
  ['LAST_WEEK', '2027-04-18', endOf('2027-04-24'), '2027-04-11', endOf('2027-04-17')],
  ['LAST_MONTH', '2027-03-01', endOf('2027-03-31'), '2027-02-01', endOf('2027-02-28')],
  ['LAST_7_DAYS', '2027-04-24', NOW, '2027-04-17', endOf('2027-04-23')],
  ['LAST_30_DAYS', '2027-03-31', NOW, '2027-03-01', endOf('2027-03-30')],
  ['CUSTOM_DATE_RANGE', '2027-04-29', NOW, '2026-04-29', at('2026-04-30')],
])('%s', (name, start, end, compareStart, compareEnd) => {
  // Compares the four times only; label, text and units may differ unnoticed.
  expect(getDateRange(name, NOW)).toMatchObject({ start: at(start), end, compareStart: at(compareStart), compareEnd })
})

// The spans last 1, 7, 30, 40 and 200 days. Seven days are still too few for weeks, 30 count by
// day because they stay within January, and 200 exceed the 24 weeks up to which weeks are offered.
test.each([
  ['2027-01-02', 'HOUR'],
  ['2027-01-08', 'DAY'],
  ['2027-01-31', 'DAY WEEK'],
  ['2027-02-10', 'WEEK MONTH'],
  ['2027-07-20', 'MONTH'],
])('from New Year until %s is counted by %s', (end, units) => {
  expect(getDateRangeUnits(at('2027-01-01'), at(end)).join(' ')).toBe(units)
})

// The second span is a millisecond longer than 24 hours and ends on another date, so it needs
// both.
test('one day is labelled with its date alone', () => {
  expect(createDateRangeLabel(at('2027-01-05'), endOf('2027-01-05'))).toBe('January 5, 2027')
  expect(createDateRangeLabel(at('2027-01-05'), at('2027-01-06') + 1)).toBe('January 5, 2027 - January 6, 2027')
})

test.each([
  ['a start within reach', moveStart, '2027-02-01', '2027-02-01', '2027-03-20'],
  ['a start two years back', moveStart, '2025-03-10', '2025-03-10', '2026-03-09'],
  ['a start after the end', moveStart, '2027-04-02', '2027-04-02', '2027-04-02'],
  ['a start to come', moveStart, '2027-06-01', '2027-04-30', '2027-04-30'],
  ['an end before the start', moveEnd, '2026-03-01', '2026-03-01', '2026-03-01'],
  ['an end to come', moveEnd, '2029-01-01', '2026-05-01', '2027-04-30'],
])('%s', (_, move, picked, start, end) => {
  // Nearly a year long, so a move in either direction can push the other bound.
  const span = { start: at('2026-04-10'), end: endOf('2027-03-20') }
  expect(move(span, at(picked), NOW)).toEqual({ start: at(start), end: endOf(end) })
})
