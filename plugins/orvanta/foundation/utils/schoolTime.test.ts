import { afterEach, expect, test, vi } from 'vitest'
import { noteSchoolTime, schoolNow } from './schoolTime.ts'

const HOUR = 3_600_000
const NOON = Date.UTC(2026, 11, 31, 12)

afterEach(() => vi.useRealTimers())

test('a page goes by the clock of its school, also after its device was set anew', () => {
  vi.useFakeTimers({ now: NOON })
  // The answer took four seconds: a right clock isn't moved by that.
  noteSchoolTime(NOON - 3000, NOON - 4000)
  expect(schoolNow()).toBe(NOON)

  vi.setSystemTime(NOON - 3 * HOUR)
  noteSchoolTime(NOON, Date.now() - 100)
  expect(schoolNow()).toBe(NOON)
  vi.advanceTimersByTime(HOUR)
  expect(schoolNow()).toBe(NOON + HOUR)

  vi.setSystemTime(NOON + 365 * 24 * HOUR)
  noteSchoolTime(NOON + HOUR, Date.now() - 100)
  expect(schoolNow()).toBe(NOON + HOUR + 100)

  // An outside service names no time.
  noteSchoolTime(Number(null), Date.now())
  expect(schoolNow()).toBe(NOON + HOUR + 100)
})
