// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { withResolvers } from '../utils/withResolvers.ts'
import { onPageReturn } from './onPageReturn.ts'

test('coming back from a window beside this one counts once, and from a frame of the page not at all', async () => {
  const listener = vi.fn()
  // The answer of `onPageReturn` stops it, so its listeners don't outlive the test.
  onTestFinished(onPageReturn(listener))
  const hasFocus = vi.spyOn(document, 'hasFocus')
  const tell = (...types: string[]) => {
    for (const type of types) window.dispatchEvent(new Event(type))
  }
  hasFocus.mockReturnValue(true)
  tell('blur', 'focus')
  expect(listener).not.toHaveBeenCalled()
  hasFocus.mockReturnValue(false)
  // The first focus ends the absence, so the second finds nobody away.
  tell('blur', 'focus', 'focus')
  expect(listener).toHaveBeenCalledOnce()
  // Lets the first call end. While it is under way, another return is only noted, and the listener
  // would be called too late for the check below.
  await new Promise(setImmediate)
  // A tab that is chosen again hears both.
  tell('blur')
  // This already counts as the return and clears what blur had noted, so the focus after it adds
  // nothing.
  document.dispatchEvent(new Event('visibilitychange'))
  tell('focus')
  expect(listener).toHaveBeenCalledTimes(2)
})

test('coming back counts also when the window beside this one was chosen before anybody listened', () => {
  // Has to come before `onPageReturn`, which asks for the focus once at its start.
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  const listener = vi.fn()
  onTestFinished(onPageReturn(listener))
  window.dispatchEvent(new Event('focus'))
  expect(listener).toHaveBeenCalledOnce()
})

test('switching to and fro asks once more when the first answer is there, and not after the page was left', async () => {
  const answers = [withResolvers<void>(), withResolvers<void>()]
  // The running call is already recorded, so the first one gets the answer at index 0.
  const listener = vi.fn(() => answers[listener.mock.calls.length - 1]!.promise)
  const stop = onPageReturn(listener)
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  // The first return calls the listener, and the other four together are worth one more call.
  for (let count = 0; count < 5; count++) comeBack()
  expect(listener).toHaveBeenCalledOnce()
  answers[0]!.resolve()
  await vi.waitFor(() => expect(listener).toHaveBeenCalledTimes(2))
  comeBack()
  stop()
  // The return noted before `stop` still gets its turn, but that ends without calling the
  // listener.
  answers[1]!.resolve()
  await new Promise((resolve) => setImmediate(resolve))
  expect(listener).toHaveBeenCalledTimes(2)
})
