// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { startTracking } from './startTracking.ts'

// The svg is no HTMLElement and so can't be clicked with `click()`, the `b` is touched inside an
// ignored area, and the canvas takes its touches itself.
document.body.innerHTML =
  '<button></button><input type="text"><input type="checkbox"><svg></svg><p class="ignore-touch"><b></b></p><canvas style="touch-action: none"></canvas>'
// Called once for the whole file. The touches and the last scroll that it remembers carry over
// between tests, so each test lets the delay run out.
startTracking()
const clicks: string[] = []
document.body.addEventListener('click', ({ target }) => clicks.push((target as Element).localName))

function send(type: string, target: Element, clientX = 0, fingers = [1]) {
  const touches = fingers.map((identifier) => ({ identifier, clientX, clientY: 0, target }))
  // The last finger is the one that changed: with [1, 2] the second comes down while the first
  // stays.
  const changedTouches = touches.slice(-1)
  target.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches, changedTouches }))
}

/**
 * The finger lifts at x = 0 whatever its way was, so only a `touchmove` can spoil the tap: [17, 0]
 * ends where it began, but its first step exceeds the slack of 16.
 */
function tap(selector: string, ...way: number[]) {
  const target = document.querySelector<HTMLElement>(selector)!
  send('touchstart', target)
  for (const x of way) send('touchmove', target, x)
  send('touchend', target)
  return target
}

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the listener on the body pushes into this very array.
  clicks.length = 0
})

test.each([
  ['a tap without a click gets one', 'button', [], ['button']],
  ['as long as the finger stays near', 'button', [16], ['button']],
  ['a finger that went away and came back has scrolled', 'button', [17, 0], []],
  ['a check box is clicked', '[type=checkbox]', [], ['input']],
  ['a shape gets a click event', 'svg', [], ['svg']],
  ['areas can keep their touches to themselves', 'b', [], []],
])('%s', (_, selector, way, expected) => {
  tap(selector, ...way)
  // 149 and 1 add up to the 150 ms that a tap waits for the browser's own click.
  vi.advanceTimersByTime(149)
  expect(clicks).toEqual([])
  vi.advanceTimersByTime(1)
  expect(clicks).toEqual(expected)
})

test('a tap that clicks by itself gets no second click, and a text field only the focus', () => {
  // This click comes during the wait and clears the target of the touch, so the timer finds
  // nothing left to click.
  tap('button').click()
  const field = tap('[type=text]')
  vi.advanceTimersByTime(150)
  expect([clicks, document.activeElement === field]).toEqual([['button'], true])
})

// Each function acts between the finger's start and its lift; 501 ms is just over the longest tap
// of 500.
test.each<[string, (button: Element) => void]>([
  ['is joined by another finger', (button) => send('touchstart', button, 0, [1, 2])],
  ['is cancelled', (button) => send('touchcancel', button)],
  ['lasts long', () => vi.advanceTimersByTime(501)],
])('a touch that %s gets no click', (_, meanwhile) => {
  const button = document.querySelector('button')!
  send('touchstart', button)
  meanwhile(button)
  // Finger 2 lifts before finger 1. Where it never came down, it isn't tracked and its lift is
  // ignored.
  send('touchend', button, 0, [2])
  send('touchend', button)
  vi.advanceTimersByTime(150)
  expect(clicks).toEqual([])
})

test('a button that is pressed while another hand writes gets its click, and the writing none', () => {
  const [button, canvas] = ['button', 'canvas'].map((selector) => document.querySelector(selector)!)
  const fingers = [1, 2].map((identifier) => ({ identifier, clientX: 0, clientY: 0 }))
  const [writing, pressing] = [
    { ...fingers[0]!, target: canvas! },
    { ...fingers[1]!, target: button! },
  ]
  const dispatch = (type: string, touches: object[], touch: typeof writing) =>
    touch.target.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches, changedTouches: [touch] }))
  // Both orders count, as the second finger to come down is the one that gets compared with the
  // other.
  for (const [first, second] of [
    [writing, pressing],
    [pressing, writing],
  ] as const) {
    dispatch('touchstart', [first], first)
    dispatch('touchstart', [first, second], second)
    // In the first round the canvas is touched alone and tracked like anything else, so this move
    // of 90 pixels rules out its click. In the second round it comes down as the second finger and
    // isn't tracked at all.
    dispatch('touchmove', [first, second], { ...writing, clientX: 90 })
    dispatch('touchend', [writing], pressing)
    dispatch('touchend', [], { ...writing, clientX: 90 })
    vi.advanceTimersByTime(150)
  }
  expect(clicks).toEqual(['button', 'button'])
})

test('a touch that stops a scroll gets no click, the next one does', () => {
  // The event doesn't bubble, but the capturing listener on the document still gets it. The body
  // contains the button, and no time passes before the tap. The 150 ms after it exceed the scroll
  // pause of 100, so the svg is clicked.
  document.body.dispatchEvent(new Event('scroll'))
  tap('button')
  vi.advanceTimersByTime(150)
  tap('svg')
  vi.advanceTimersByTime(150)
  expect(clicks).toEqual(['svg'])
})
