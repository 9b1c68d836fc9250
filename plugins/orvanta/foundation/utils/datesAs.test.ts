/*
 * Checks that `datesAs` writes dates and ranges by its dayjs pattern once the browser gives a
 * month as "M01", which a mocked `toLocaleString` does here.
 */
import 'dayjs/locale/kk.js'
import { expect, test, vi } from 'vitest'
import { dayjs } from './dates.ts'
import { datesAs } from './datesAs.ts'

test('a month that the browser can’t name is named all the same', () => {
  dayjs.locale('kk')
  // Node knows Kazakh; browsers write this.
  vi.spyOn(Date.prototype, 'toLocaleString').mockReturnValue('M01')
  const { format, formatRange } = datesAs({ month: 'long', day: 'numeric' }, 'D MMMM')
  expect(format(new Date(2026, 11, 27))).toBe('27 желтоқсан')
  expect(formatRange(new Date(2026, 11, 27), new Date(2027, 0, 2))).toBe('27 желтоқсан – 2 қаңтар')
  dayjs.locale('en')
})
