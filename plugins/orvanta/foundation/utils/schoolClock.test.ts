/*
 * Runs the shared minute clock on fake timers, with two MobX observers that read an age and the
 * current day.
 */
import { autorun } from 'mobx'
import { afterEach, expect, test, vi } from 'vitest'
import { fromNow } from './fromNow.ts'
import { today } from './schoolClock.ts'

afterEach(() => vi.useRealTimers())

test('a page that nobody touches says how long ago something was, and which day it is after midnight', () => {
  const evening = new Date(2026, 11, 31, 23, 58)
  vi.useFakeTimers({ now: evening })
  const ages: string[] = []
  const days: number[] = []
  const stops = [autorun(() => ages.push(fromNow(evening))), autorun(() => days.push(new Date(today()).getFullYear()))]

  vi.advanceTimersByTime(180_000)
  expect(ages).toEqual(['now', '1 minute ago', '2 minutes ago', '3 minutes ago'])
  // Three ticks lead from 23:58 to 00:01, but the computed day changes once, so its observer runs
  // only twice.
  expect(days).toEqual([2026, 2027])

  for (const stop of stops) stop()
  // Without observers the atom clears its interval.
  expect(vi.getTimerCount()).toBe(0)
})
