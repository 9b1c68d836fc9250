// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { withResolvers } from '../utils/withResolvers.ts'
import { PageUser } from './PageUser.ts'
import { retryMedia } from './retryMedia.ts'

// Fires error events at pictures by hand and watches whether retryMedia sets their address again,
// while a stubbed fetch plays the school. The first test covers a lost network, the second an
// ended sign-in.
test('a picture that was lost is asked for again once the school answers, and its next failure is told', async () => {
  vi.useFakeTimers()
  let isOnline = false
  vi.stubGlobal('fetch', async () => (isOnline ? Response.json({}) : Promise.reject(new TypeError('offline'))))
  retryMedia(window)
  const picture = document.createElement('img')
  picture.src = `${location.origin}/fundara/cat.png`
  document.body.append(picture)
  // Replaced only after the address is set: reading src still gives it, as the comparison before a
  // reload needs, and a new try is merely counted.
  const ask = vi.spyOn(picture, 'src', 'set').mockReturnValue()
  const handleError = vi.fn()
  picture.addEventListener('error', handleError)
  picture.dispatchEvent(new Event('error'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask).not.toHaveBeenCalled()
  isOnline = true
  // Checks come 3000 ms apart, at about 0, 3, 6 and 9 seconds; the next, at 12, falls into this
  // step.
  await vi.advanceTimersByTimeAsync(3000)
  expect(ask).toHaveBeenCalledOnce()
  expect(handleError).not.toHaveBeenCalled()
  // The same address has failed once already, so this event is no longer stopped on its way down
  // from the window.
  picture.dispatchEvent(new Event('error'))
  expect(handleError).toHaveBeenCalledOnce()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a picture that is refused as the sign-in has ended comes once the user has signed in again', async () => {
  let isSignedIn = false
  const answer = (url: string) =>
    isSignedIn || !url.includes('keepSessionAlive')
      ? Response.json({ data: true })
      : Response.json({ errorMsgKeys: [MESSAGE_KEYS.sessionInvalid] }, { status: 401 })
  vi.stubGlobal('fetch', async (url: string) => answer(url))
  const { promise, resolve } = withResolvers<boolean>()
  const askToSignIn = vi.fn(() => promise)
  Object.assign(PageUser, { id: 'teacher', askToSignIn })
  const picture = document.createElement('img')
  // Listens on the picture itself, since it stands in no document and its errors would never pass
  // the window.
  retryMedia(picture)
  picture.src = `${location.origin}/fundara/dog.png`
  const ask = vi.spyOn(picture, 'src', 'set').mockReturnValue()
  picture.dispatchEvent(new Event('error'))
  await vi.waitFor(() => expect(askToSignIn).toHaveBeenCalledOnce())
  expect(ask).not.toHaveBeenCalled()
  // Must come before the promise resolves, so that whatever is asked after the sign-in finds it
  // valid.
  isSignedIn = true
  resolve(true)
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
  Object.assign(PageUser, { id: undefined, askToSignIn: undefined })
  vi.unstubAllGlobals()
})
