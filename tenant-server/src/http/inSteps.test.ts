import { afterEach, expect, test, vi } from 'vitest'
import { workingFor } from '../work/workingFor.ts'
import { FileAnswer } from './FileAnswer.ts'
import { inSteps } from './inSteps.ts'

afterEach(() => void vi.useRealTimers())

test.each([
  ['has its pages', () => 'its pages'],
  ['has failed', () => Promise.reject(new Error('endless'))],
])('a browser that waits for a slow document asks again, and once it %s it isn’t made anew', async (name, end) => {
  vi.useFakeTimers()
  let finish = () => {}
  const make = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)).then(end))
  const ask = () => inSteps(name, { resourceId: 'a', thumbnail: undefined }, make).catch(({ message }) => message)
  const first = ask()
  await vi.advanceTimersByTimeAsync(7000)
  expect(await first).toBeInstanceOf(FileAnswer)
  const second = ask()
  finish()
  const result = await second
  expect(['its pages', 'endless']).toContain(result)
  expect(await ask()).toBe(result)
  expect(make).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(60_000)
  void ask()
  expect(make).toHaveBeenCalledTimes(2)
})

test('whoever waits for many slow documents has connections left for other requests', async () => {
  vi.useFakeTimers()
  const sentOn: number[] = []
  const ask = async (number: number) => {
    await inSteps(`${number}`, {}, () => new Promise(() => {}))
    sentOn.push(number)
  }
  workingFor.run({ name: 'teacher', isStaff: true }, () => [1, 2, 3, 4, 5, 6].map(ask))
  workingFor.run({ name: 'colleague', isStaff: true }, () => ask(7))
  await vi.advanceTimersByTimeAsync(2000)
  expect(sentOn).toEqual([5, 6])
  await vi.advanceTimersByTimeAsync(5000)
  expect(sentOn).toEqual([5, 6, 1, 2, 3, 4, 7])
})
