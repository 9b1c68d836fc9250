/*
 * Replaces rename by a mock and the clock by a fake one, so that the pauses between attempts take
 * no real time.
 */
import { rename } from 'node:fs/promises'
import { beforeEach, expect, test, vi } from 'vitest'
import { renamePatiently } from './renamePatiently.ts'

vi.mock('node:fs/promises', () => ({ rename: vi.fn() }))
beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(rename).mockReset()
})

const refusal = (code: string) => Object.assign(new Error(code), { code })

test('a file that a virus scanner holds for a moment is renamed after it', async () => {
  vi.mocked(rename).mockRejectedValueOnce(refusal('EPERM')).mockRejectedValueOnce(refusal('EBUSY'))
  const renamed = renamePatiently('new', 'old')
  // Two refusals cost pauses of 20 and 40 ms, so the third attempt comes after 60.
  await vi.advanceTimersByTimeAsync(100)
  await renamed
  expect(rename).toHaveBeenCalledTimes(3)
})

// The pauses from 20 to 640 ms add up to 1260, after which the seventh refusal is thrown.
test.each([
  ['that stays held fails within two seconds', 'EACCES', 2000],
  ['with no room left fails at once', 'ENOSPC', 0],
])('one %s', async (_, code, time) => {
  vi.mocked(rename).mockRejectedValue(refusal(code))
  // Attached before the clock moves, or the rejection would come unhandled.
  const failure = expect(renamePatiently('new', 'old')).rejects.toThrow(code)
  await vi.advanceTimersByTimeAsync(time)
  await failure
})
