// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { watchPresses } from './watchPresses.ts'

test('a mouse’s side buttons press nothing, for the browser’s Back would find closed what it is to close', () => {
  const onPress = vi.fn()
  const stop = watchPresses(onPress)
  const press = (button: number) => document.body.dispatchEvent(new MouseEvent('mousedown', { button, bubbles: true }))
  // Buttons 3 and 4 make the handler return before it reports; the main, middle and secondary
  // ones, 0 to 2, get through.
  for (const side of [3, 4]) press(side)
  expect(onPress).not.toHaveBeenCalled()
  for (const button of [0, 1, 2]) press(button)
  expect(onPress).toHaveBeenCalledTimes(3)
  // The listeners sit on the body and stay until this call.
  stop()
})
