// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { Flow } from './Flow.ts'

test('what comes while the page is busy is taken together, once it has had as long for itself', async () => {
  vi.useFakeTimers()
  // Each call of the receiver moves the clock on by this much, as slow drawing would.
  let drawing = 100
  const taken: string[] = []
  const flow = new Flow<string>((items) => {
    taken.push(items.join(''))
    vi.advanceTimersByTime(drawing)
  })
  for (const letter of 'abc') flow.add(letter)
  // The first letter is handed on within `add` itself. The other two find the flow busy and wait.
  expect(taken).toEqual(['a'])
  await vi.advanceTimersByTimeAsync(99)
  expect(taken).toEqual(['a'])
  await vi.advanceTimersByTimeAsync(50)
  expect(taken).toEqual(['a', 'bc'])
  flow.add('d')
  flow.finish()
  expect(taken).toEqual(['a', 'bc', 'd'])

  // The device sleeps meanwhile.
  drawing = 3_600_000
  // Drawing now seems to take an hour, but the rest is capped at 3000 ms, so 'f' still follows
  // within the 5000 below.
  await vi.advanceTimersByTimeAsync(1000)
  for (const letter of 'ef') flow.add(letter)
  await vi.advanceTimersByTimeAsync(5000)
  expect(taken.slice(3)).toEqual(['e', 'f'])
})
