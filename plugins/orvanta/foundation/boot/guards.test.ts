// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { BackspaceGuard } from './BackspaceGuard.ts'
import { GhostMouseMoveFilter } from './GhostMouseMoveFilter.ts'

/**
 * dispatchEvent returns false once a listener has prevented a cancelable event.
 */
const isPrevented = (target: Element, event: Event) => !target.dispatchEvent(event)

test('mouse moves that go nowhere are held back', () => {
  GhostMouseMoveFilter.start()
  // A repeated start must leave the results below as they are.
  GhostMouseMoveFilter.start()
  const move = (pageX: number) => {
    const event = new MouseEvent('mousemove', { bubbles: true, cancelable: true })
    // The constructor of MouseEvent takes no pageX, so it is defined on the event itself.
    return isPrevented(document.body, Object.defineProperty(event, 'pageX', { value: pageX }))
  }
  // Only the move just before counts: the second and third 5 repeat it, 6 differs from 5, and the
  // last 5 differs from 6.
  expect([move(5), move(5), move(5), move(6), move(5)]).toEqual([false, true, true, false, false])
})

test.each([
  ['<textarea></textarea>', false],
  ['<input>', false],
  ['<div contenteditable="true">', false],
  ['<input readonly>', true],
  ['<input disabled>', true],
  ['<div contenteditable="false">', true],
  ['<button>', true],
])('Backspace in %s is prevented: %s', (html, expected) => {
  BackspaceGuard.start()
  document.body.innerHTML = html
  const press = (key: string) =>
    isPrevented(
      document.body.firstElementChild!,
      new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
    )
  // Delete must pass everywhere, also where Backspace is held back.
  expect([press('Backspace'), press('Delete')]).toEqual([expected, false])
})

test('a shortcut of the page finds Backspace as it was pressed', () => {
  BackspaceGuard.start()
  let wasPrevented: boolean | undefined
  // This listener is added after the guard has started and still must see the key unprevented, so
  // the guard has to act later in the event's path than the document.
  document.addEventListener('keydown', (event) => (wasPrevented = event.defaultPrevented), { once: true })
  const event = new KeyboardEvent('keydown', { key: 'Backspace', bubbles: true, cancelable: true })
  expect([isPrevented(document.body, event), wasPrevented]).toEqual([true, false])
})
