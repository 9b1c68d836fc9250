/*
 * Checks the unit, rounding and wording of `fromNow` against a fixed clock.
 */
import { expect, test, vi } from 'vitest'
import { setDateLocale } from './dates.ts'
import { fromNow } from './fromNow.ts'

const HOUR = 3_600_000
const DAY = 24 * HOUR

// The limits apply after rounding: 44.6 minutes become 45, which is no longer below 45, so the
// hour is used.
test.each([
  ['en', -20_000, 'now'],
  ['en', -44.6 * 60_000, '1 hour ago'],
  ['en', 25.6 * DAY, 'in 1 month'],
  ['en', -400 * DAY, '1 year ago'],
  ['ar', -2 * HOUR, 'قبل ساعتين'],
  ['ar', -19 * HOUR, 'قبل 19 ساعة'],
  ['pl', -22 * 60_000, '22 minuty temu'],
  ['zh-TW', 2 * DAY, '2 天後'],
])('%s, %d ms from now: %s', async (language, distance, text) => {
  vi.useFakeTimers({ now: new Date(2026, 4, 3, 14) })
  await setDateLocale(language)
  expect(fromNow(Date.now() + distance)).toBe(text)
})
