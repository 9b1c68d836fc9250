import { expect, test, vi } from 'vitest'
import { Flow } from './Flow.ts'

test('what comes while the page is busy is taken together, once it has had as long for itself', () => {
  vi.useFakeTimers()
  const taken: string[] = []
  const flow = new Flow<string>((items) => {
    taken.push(items.join(''))
    // Drawing takes its time.
    vi.advanceTimersByTime(100)
  })
  for (const letter of 'abc') flow.add(letter)
  expect(taken).toEqual(['a'])
  vi.advanceTimersByTime(99)
  expect(taken).toEqual(['a'])
  vi.advanceTimersByTime(2)
  expect(taken).toEqual(['a', 'bc'])
  flow.add('d')
  flow.finish()
  expect(taken).toEqual(['a', 'bc', 'd'])
})
