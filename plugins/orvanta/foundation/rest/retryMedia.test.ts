// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { retryMedia } from './retryMedia.ts'

test('a picture that was lost is asked for again once the school answers, and its next failure is told', async () => {
  vi.useFakeTimers()
  let isOnline = false
  vi.stubGlobal('fetch', async () => (isOnline ? Response.json({}) : Promise.reject(new TypeError('offline'))))
  retryMedia(window)
  const picture = document.createElement('img')
  picture.src = `${location.origin}/fundara/cat.png`
  document.body.append(picture)
  const ask = vi.spyOn(picture, 'src', 'set').mockReturnValue()
  const handleError = vi.fn()
  picture.addEventListener('error', handleError)
  picture.dispatchEvent(new Event('error'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask).not.toHaveBeenCalled()
  isOnline = true
  await vi.advanceTimersByTimeAsync(3000)
  expect(ask).toHaveBeenCalledOnce()
  expect(handleError).not.toHaveBeenCalled()
  picture.dispatchEvent(new Event('error'))
  expect(handleError).toHaveBeenCalledOnce()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
