// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { withoutBrowserHabits } from './withoutBrowserHabits.ts'

test('a key with Ctrl closes no window on any keyboard, and still edits', () => {
  new Function(withoutBrowserHabits({ keepsTools: false }))()
  // dispatchEvent returns false once a listener prevents a cancelable event, so true here means
  // that the key got through.
  const isKept = ([key, code]: string[]) =>
    window.dispatchEvent(new KeyboardEvent('keydown', { key, code, ctrlKey: true, cancelable: true }))
  const closing = [
    ['w', 'KeyW'],
    ['w', 'KeyZ'],
    ['ц', 'KeyW'],
    ['r', 'KeyR'],
  ]
  // A Latin letter counts before its place, so "z" on KeyW still edits, while "я" isn't Latin and
  // KeyZ makes it "z".
  const editing = [
    ['z', 'KeyZ'],
    ['z', 'KeyW'],
    ['z', 'KeyY'],
    ['я', 'KeyZ'],
    ['a', 'KeyQ'],
    ['Backspace', 'Backspace'],
  ]
  expect(closing.filter(isKept)).toEqual([])
  expect(editing.filter(isKept)).toEqual(editing)
})
