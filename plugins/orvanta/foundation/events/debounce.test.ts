/*
 * Uses fake timers to place calls just within the pause.
 */
import { expect, test, vi } from 'vitest'
import { debounce } from './debounce.ts'

test('a burst becomes the last call, after the pause', () => {
  vi.useFakeTimers()
  const run = vi.fn()
  const debounced = debounce(run, 100)
  for (const value of ['a', 'b', 'c']) {
    debounced(value)
    // Each call comes one millisecond before the timer of the last would fire, and starts it anew.
    vi.advanceTimersByTime(99)
  }
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  debounced('d')
  vi.advanceTimersByTime(100)
  expect(run.mock.calls).toEqual([['c'], ['d']])
})
