/*
 * Counts how often the work runs for many calls and for single ones.
 */
import { expect, test, vi } from 'vitest'
import { onceAtATime } from './onceAtATime.ts'

test('a crowd of calls has the work done now, and once more after the last of them', async () => {
  const work = vi.fn(async () => {}).mockRejectedValueOnce('no network')
  const ask = onceAtATime(work)
  // The first run fails, but the other 599 calls still want one, so nobody hears of it.
  await Promise.all(Array.from({ length: 600 }, ask))
  expect(work).toHaveBeenCalledTimes(2)
  work.mockRejectedValueOnce('no network')
  await expect(ask()).rejects.toBe('no network')
  // Works only if the failure has ended the run.
  await ask()
  expect(work).toHaveBeenCalledTimes(4)
})
