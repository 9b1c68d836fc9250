/*
 * Checks the exact texts of `DateFormatter` for dates, weeks, intervals and missing values across
 * languages. The locale is state shared by all formatting, so a case awaits `setDateLocale` before
 * it formats, and English is set again ahead of every test. The dates are built in local time,
 * which keeps the expected hours the same in any time zone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type DateFormat, DateFormatter } from './DateFormatter.ts'
import { setDateLocale } from './dates.ts'

/**
 * Months count from zero here, so 4 is May. One-digit day, minute and second show which formats
 * pad with zeros.
 */
const time = new Date(2026, 4, 3, 14, 5, 9)
const week = { start: time, end: new Date(2026, 4, 9) }
const acrossMonths = { start: new Date(2026, 3, 27), end: time }

beforeEach(() => setDateLocale('en'))

// Without a kind the result equals that of `FULL_DATE`. The comma at the end of 'Sunday, May 3,'
// is what remains of 'May 3, 2026' once the year is cut out.
test.each<[string, DateFormat | undefined, string]>([
  ['en', 'HOUR', '2:05 PM'],
  ['en', 'MINUTE', '2:05:09 PM'],
  ['en', 'SHORT_DATE', '5/3/2026'],
  ['en', 'MONTH_DATE_YEAR', 'May 3, 2026'],
  ['en', 'DAY_DATE_MONTH', 'Sunday, May 3,'],
  ['en', 'FULL_DATE', '05/03/2026 2:05:09 PM'],
  ['en', undefined, '05/03/2026 2:05:09 PM'],
  ['en-GB', 'DATE_MONTH', '3 May'],
  ['sv', 'MONTH_DATE_YEAR', '2026 maj 03'],
  ['sv', 'DATE_MONTH', 'maj 03'],
  ['de', 'DAY_DATE_MONTH', 'Sonntag, 3. Mai'],
  ['es', 'DATE_MONTH', '3 de mayo'],
  ['ja', 'DATE_MONTH', '5月3日'],
  ['ru', 'DATE_MONTH', '3 мая'],
  ['hu', 'DATE_MONTH', 'május 3.'],
  ['lv', 'DATE_MONTH', '3. maijs'],
  ['cs', 'MONTH_DATE_YEAR', '3. května 2026'],
  ['cs', 'MONTH', 'květen'],
  ['el', 'DATE_MONTH', '3 Μαΐου'],
  ['el', 'HOUR', '2:05 μ.μ.'],
  ['ar', undefined, '03/05/2026 2:05:09 م'],
  ['da', 'MINUTE', '14.05.09'],
  ['zh-TW', 'HOUR', '下午2:05'],
  ['xx', 'MONTH', 'May'],
])('%s %s: %s', async (language, kind, text) => {
  await setDateLocale(language)
  expect(DateFormatter.format(time, kind)).toBe(text)
})

test.each([
  ['en', week, 'May 3 - 9'],
  ['en', acrossMonths, 'April 27 - May 3'],
  ['en-GB', week, '3 - 9 May'],
  ['es', week, '3 - 9 de mayo'],
  ['de', acrossMonths, '27. April - 3. Mai'],
  ['ja', week, '5月3日 - 5月9日'],
])('a week in %s', async (language, value, text) => {
  await setDateLocale(language)
  expect(DateFormatter.format(value, 'SHORT_WEEK')).toBe(text)
})

test.each([
  [3661, undefined, '1h 1m 1s'],
  [3600, 'en', '1h  '],
  [60.7, { core: { time: { hour: ' h', minute: ' min', second: ' s' } } }, ' 1 min '],
])('an interval of %d seconds', (seconds, texts, text) => {
  expect(DateFormatter.format(seconds, 'INTERVAL', texts)).toBe(text)
})

test('a missing date is not available, and counts as past', () => {
  vi.useFakeTimers({ now: time })
  expect([0, '', null, undefined].map((value) => DateFormatter.format(value, 'DAY'))).toEqual(Array(4).fill('N/A'))
  expect(DateFormatter.format(time.getTime() - 3 * 3600_000, 'FROM_NOW')).toBe('3 hours ago')
  expect([undefined, 0, time.getTime() - 1, time.getTime() + 1].map(DateFormatter.isInThePast)).toEqual([
    true,
    true,
    true,
    false,
  ])
})
