// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { PageNotices } from '../rest/PageNotices.ts'
import { explainSlowReload } from './explainSlowReload.ts'

test('the page that stands during a reload tells of a dead line, until that is back, and of nothing else', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let isDead = false
  // A dead line never answers by itself: the request fails only when its caller aborts it.
  vi.spyOn(globalThis, 'fetch').mockImplementation((_, { signal } = {}) =>
    isDead
      ? new Promise((_, reject) => signal!.addEventListener('abort', reject))
      : Promise.resolve(new Response('{}')),
  )
  const hide = vi.fn()
  const show = vi.fn(() => hide)
  PageNotices.showTrying = show
  const told = () => [show.mock.calls.length, hide.mock.calls.length]
  explainSlowReload()

  // A file was fetched.
  window.dispatchEvent(new Event('beforeunload'))
  // The first question after the wait is answered, so the loop ends without a notice having been
  // shown.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(told()).toEqual([0, 0])

  isDead = true
  window.dispatchEvent(new Event('beforeunload'))
  // However many questions go unanswered in this time, the notice is shown once.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(told()).toEqual([1, 0])
  isDead = false
  // The next answered question ends the loop, which hides the notice.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(told()).toEqual([1, 1])
})
