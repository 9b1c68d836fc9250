/*
 * Asks once a minute through a faked day whether a name may be tried, and lets each try fail.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { Failures } from './Failures.ts'

test('what has failed is tried again after a while, and ever more rarely', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const failures = new Failures()
  const tries = Array.from({ length: 24 * 60 }, (_, minute) => {
    const isTried = !failures.has('photo')
    if (isTried) failures.add('photo')
    vi.advanceTimersByTime(60_000)
    return isTried ? minute : []
  })
  // The pauses are 1, 4, 16, 64, 256 and 1024 minutes; the next would outlast the day.
  expect(tries.flat()).toEqual([0, 1, 5, 21, 85, 341, 1365])
})
