// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { onPageReturn } from './onPageReturn.ts'

test('coming back from a window beside this one counts once, and from a frame of the page not at all', () => {
  const listener = vi.fn()
  onTestFinished(onPageReturn(listener))
  const hasFocus = vi.spyOn(document, 'hasFocus')
  const tell = (...types: string[]) => {
    for (const type of types) window.dispatchEvent(new Event(type))
  }
  hasFocus.mockReturnValue(true)
  tell('blur', 'focus')
  expect(listener).not.toHaveBeenCalled()
  hasFocus.mockReturnValue(false)
  tell('blur', 'focus', 'focus')
  expect(listener).toHaveBeenCalledOnce()
  // A tab that is chosen again hears both.
  tell('blur')
  document.dispatchEvent(new Event('visibilitychange'))
  tell('focus')
  expect(listener).toHaveBeenCalledTimes(2)
})
