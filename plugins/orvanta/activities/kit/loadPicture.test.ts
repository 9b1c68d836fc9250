// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { loadPicture } from './loadPicture.ts'

// The sign-in stays open until `resolve` is called, so the test decides which seconds count
// against the picture.
test('a game doesn’t give up its pictures while its user signs in again', async () => {
  vi.useFakeTimers()
  const { promise, resolve } = withResolvers<boolean>()
  Object.assign(PageUser, { id: 'teacher', askToSignIn: () => promise })
  void PageUser.signInAgain()
  const handleEnd = vi.fn()
  void loadPicture('/fundara/cat.png').then(handleEnd)
  // Three times the patience of 20 seconds, none of which may be used up yet.
  await vi.advanceTimersByTimeAsync(60_000)
  resolve(true)
  // Leaves one of the 20 seconds; the next advance passes it, and the picture ends as undefined.
  await vi.advanceTimersByTimeAsync(19_000)
  expect(handleEnd).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  expect(handleEnd).toHaveBeenCalledWith(undefined)
  // PageUser is shared, so what the test has put there is taken out again.
  Object.assign(PageUser, { id: undefined, askToSignIn: undefined })
  vi.useRealTimers()
})
