// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { FetchClient } from '../rest/FetchClient.ts'
import { keepSignedIn } from './keepSignedIn.ts'
import { UserStore } from './UserStore.ts'

const HOUR = 60 * 60_000

test('a page keeps its user signed in through a long lesson, but not overnight on a board that was left', async () => {
  // Has to come before keepSignedIn, which reads the clock and starts its interval when called.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Without an actor nothing is sent.
  UserStore.user = { id: 'maya' } as never
  const post = vi.spyOn(FetchClient, 'post').mockResolvedValue({ data: true } as never)
  const stop = keepSignedIn()
  // Lets the hours pass, forgets their calls and watches the next half hour, which holds six
  // intervals.
  const isKept = async (hours: number) => {
    await vi.advanceTimersByTimeAsync(hours * HOUR)
    post.mockClear()
    await vi.advanceTimersByTimeAsync(HOUR / 2)
    return post.mock.calls.length > 0
  }
  expect(await isKept(3)).toBe(true)
  dispatchEvent(new Event('pointerdown'))
  expect(await isKept(10)).toBe(true)
  // The last press is now over 14 hours back, beyond the 12 allowed; the check before ended at
  // 10.5.
  expect(await isKept(4)).toBe(false)
  dispatchEvent(new Event('keydown'))
  expect(await isKept(1)).toBe(true)
  stop()
  expect(await isKept(1)).toBe(false)
})
