/*
 * Exercises oneRun with a mock that fails once: four asks cause two runs, and the arguments of
 * whoever joins a run are dropped, so 'fourth' also gets 'third'.
 */
import { expect, test, vi } from 'vitest'
import { oneRun } from './oneRun.ts'

test('all who ask meanwhile get one outcome, and whoever asks after a failure gets a new try', async () => {
  const work = vi.fn(async (name: string) => name).mockRejectedValueOnce('no network')
  const ask = oneRun(work)
  const outcomes = await Promise.allSettled([ask('first'), ask('second')])
  expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(await Promise.all([ask('third'), ask('fourth')])).toEqual(['third', 'third'])
  expect(work).toHaveBeenCalledTimes(2)
})
