// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'
import { PageVisibilityTracker } from './PageVisibilityTracker.ts'

test('a tablet that wakes up after hours loads the page anew once it has its network back', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let isOnline = false
  vi.stubGlobal('fetch', async () => (isOnline ? Response.json({}) : Promise.reject(new TypeError('offline'))))
  vi.spyOn(BrowserInfo, 'isMobile', 'get').mockReturnValue(true)
  const hidden = vi.spyOn(document, 'hidden', 'get')
  // Replaced so that the call is counted and the test's own page stays.
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const tracker = new PageVisibilityTracker()
  onTestFinished(() => tracker.destroy())
  // The first round hides the page for two hours, well over the tracker's limit of one. The second
  // shows it again and lets a minute pass in which each fetch fails.
  for (const isHidden of [true, false]) {
    hidden.mockReturnValue(isHidden)
    document.dispatchEvent(new Event('visibilitychange'))
    await vi.advanceTimersByTimeAsync(isHidden ? 2 * 60 * 60_000 : 60_000)
  }
  // Without this check, a reload right on waking would pass as well.
  expect(reload).not.toHaveBeenCalled()
  isOnline = true
  // The next try has to come within three seconds, and all the failed ones before it must still
  // lead to a single reload.
  await vi.advanceTimersByTimeAsync(3000)
  expect(reload).toHaveBeenCalledOnce()
})
