/*
 * Checks on a faked clock that NetworkCheck reports the shortest of its tries.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { NetworkCheck, type NetworkReport } from './NetworkCheck.ts'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// The first case stops after three tries, as 20 is under the 500 that counts as quick. In the
// second none is, so all four run and 900 is the least.
test.each([
  ['a page that is busy at first', [2500, 1200, 20], 20],
  ['a slow server', [900, 950, 990, 930], 900],
])('reports how long the school’s server takes, not the page itself: %s', async (_case, times, msec) => {
  vi.useFakeTimers()
  const left = [...times]
  vi.stubGlobal('fetch', () => new Promise((resolve) => setTimeout(resolve, left.shift())))
  const reports: NetworkReport[] = []
  const check = new NetworkCheck()
  check.bind(NetworkCheck.fn.EVENTS.CHANGE, (report: NetworkReport) => void reports.push(report))
  check.start(true)
  // Long enough for the tries, 3770 ms at most, but too short for the next round after 30 seconds:
  // hence exactly one report.
  await vi.advanceTimersByTimeAsync(10_000)
  check.destroy()
  expect(reports).toEqual([expect.objectContaining({ msec, timeOut: false })])
})
