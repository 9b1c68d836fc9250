import { expect, test, vi } from 'vitest'
import { debounce } from './debounce.ts'

test.each([
  ['the last call, after the pause', false, [], [['c'], ['d']]],
  ['the first call, at once', true, [['a']], [['a'], ['d']]],
])('a burst becomes %s', (_, immediate, during, after) => {
  vi.useFakeTimers()
  const run = vi.fn()
  const debounced = debounce(run, 100, immediate)
  for (const value of ['a', 'b', 'c']) {
    debounced(value)
    vi.advanceTimersByTime(99)
  }
  expect(run.mock.calls).toEqual(during)
  vi.advanceTimersByTime(1)
  debounced('d')
  vi.advanceTimersByTime(100)
  expect(run.mock.calls).toEqual(after)
})
