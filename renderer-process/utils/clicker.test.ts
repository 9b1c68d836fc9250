// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import './clicker.ts'

const handleClick = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  handleClick.mockReset()
  document.body.innerHTML = `
    <button></button><input type="checkbox"><input><svg><path></path></svg><p class="ignore-touch"><b></b></p>`
  document.body.onclick = (event) => handleClick(event.target)
})

/**
 * The handlers read only `target` and `changedTouches`, so a plain event with these is enough.
 * `clientY` never changes: the tests move sideways.
 */
function touch(type: string, target: Element, clientX: number): void {
  const event = new Event(type, { bubbles: true })
  const changedTouches = [{ identifier: 0, clientX, clientY: 5, target }]
  target.dispatchEvent(Object.assign(event, { changedTouches }))
}

/**
 * The finger returns to 10 before it lifts, so a move of 17 shows that a touch once out of range
 * stays out.
 */
function tap(selector: string, { moved = 0, isAnswered = false } = {}): Element {
  const target = document.querySelector(selector)!
  touch('touchstart', target, 10)
  touch('touchmove', target, 10 + moved)
  touch('touchend', target, 10)
  // Stands for the browser's own click, which comes before the delay is over.
  if (isAnswered) target.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  vi.advanceTimersByTime(200)
  return target
}

// 16 is still a tap, 17 is not. An answered tap must give one click, not two.
test.each([
  ['button', {}, 1],
  ['button', { moved: 16 }, 1],
  ['button', { moved: 17 }, 0],
  ['button', { isAnswered: true }, 1],
  ['input[type=checkbox]', {}, 1],
  ['path', {}, 1],
  ['.ignore-touch b', {}, 0],
])('a tap on %s (%o) ends in %i click', (selector, options, clicks) => {
  tap(selector, options)
  expect(handleClick).toHaveBeenCalledTimes(clicks)
})

test('a tap on a text field puts the cursor there', () => {
  expect(tap('input:not([type])')).toBe(document.activeElement)
  expect(handleClick).not.toHaveBeenCalled()
})
