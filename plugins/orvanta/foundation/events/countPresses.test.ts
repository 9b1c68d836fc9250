// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { countPresses } from './countPresses.ts'

// The listeners and what they remember of the last press stay for the whole file, so one case can
// affect the next.
countPresses()

const PAGE = `
  <button id="start"></button> <button id="next" data-repeats><i></i></button> <p id="board"></p> <input id="name">
  <input type="checkbox" id="tick"> <div data-repeats><button id="key"></button><button id="other"></button></div>
  <div id="question" data-layer><button id="yes"></button></div> <li id="entry" role="option"><b></b></li>`

const find = (id: string) => document.getElementById(id)!

/** How often each place has heard of it. */
function listen(type: string) {
  // New elements come without the listeners of earlier cases. The body itself stays, and with it
  // those of `countPresses`.
  document.body.innerHTML = PAGE
  const heard = vi.fn()
  // Clicks bubble, so a press on `yes` is heard by `question` as well, in this order.
  for (const { id } of document.querySelectorAll('[id]')) find(id).addEventListener(type, () => heard(id))
  return () => heard.mock.calls.map(([id]) => id).join(' ')
}

/**
 * `detail` is the number of the click within a quick series, as browsers count it. Where the
 * control has an inner element, the press falls on that, so the control must be found from within.
 */
function press(id: string, detail: number): void {
  const target = find(id).querySelector('i, b') ?? find(id)
  for (const type of ['pointerdown', 'mousedown', 'click'])
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail }))
  if (detail === 2) target.dispatchEvent(new MouseEvent('dblclick', { bubbles: true, cancelable: true, detail }))
}

// For `yes board`, the first click notes `yes`. The second has number 2 and falls on no control,
// so it isn't on the same place and is dropped. In `board board`, neither falls on a control, and
// both count.
test.each([
  ['a button counts once, however often it is pressed', 'start start start', 'start'],
  ['one that repeats counts each time', 'next next next', 'next next next'],
  ['and so does one in a group that repeats', 'key key', 'key key'],
  ['where two keys may be hit quickly', 'key other key', 'key other key'],
  ['a tick isn’t taken back', 'tick tick', 'tick'],
  ['what has come under the finger isn’t pressed', 'start next', 'start'],
  ['a question that has come isn’t answered', 'start yes', 'start'],
  ['a press beside it doesn’t close it', 'start question', 'start'],
  ['nor does one on the board that had opened it', 'board question', 'board'],
  ['what lay below isn’t drawn on', 'yes board', 'yes question'],
  ['a board hears all', 'board board', 'board board'],
  ['a field, too', 'name name', 'name name'],
])('%s', (_, presses, expected) => {
  const heard = listen('click')
  for (const [index, id] of presses.split(' ').entries()) press(id, index + 1)
  expect(heard()).toBe(expected)
})

/**
 * Moves on by ten seconds per case. The latest second tap comes after 1500 milliseconds, so the
 * next case begins well beyond the limits of 300 and 1000.
 */
let now = 0

// The numbers are the milliseconds and pixels between two taps. After 100 and 5, the tap is a
// second one; 48 pixels are beyond the limit of 24, so it is new. A layer is held to 1000
// milliseconds: at 900 it ignores the tap, at 1500 it hears it.
test.each([
  ['taps in quick succession are one', 'start', 100, 5, ''],
  ['a control that repeats hears both', 'next', 100, 5, 'next'],
  ['what has come under the finger isn’t tapped', 'yes', 100, 5, ''],
  ['two keys beside each other are two', 'yes', 100, 48, 'yes question'],
  ['after a while, a tap is a new one', 'start', 600, 5, 'start'],
  ['what has come late isn’t closed by who has tried again', 'question', 900, 5, ''],
  ['but by who has seen it', 'question', 1500, 5, 'question'],
])('on a phone, which counts no taps, %s', (_, second, milliseconds, pixels, expected) => {
  const heard = listen('click')
  const tap = (id: string, timeStamp: number, clientX: number) => {
    for (const type of ['pointerdown', 'mousedown', 'click']) {
      const event = new PointerEvent(type, {
        bubbles: true,
        cancelable: true,
        detail: 1,
        pointerType: 'touch',
        clientX,
      })
      // An event's own time can't be set when it is made, so a property of the same name covers
      // it.
      find(id).dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }))
    }
  }
  // Only the repeating control is tapped twice in its case; otherwise `start` comes first.
  const first = second === 'next' ? 'next' : 'start'
  now += 10_000
  tap(first, now, 50)
  tap(second, now + milliseconds, 50 + pixels)
  expect(heard()).toBe([first, expected].filter(Boolean).join(' '))
})

// The double click has to fall where the first click did. From `start` to `entry` it is dropped,
// but a first click on no control, as on `board`, leaves nothing to compare.
test.each([
  ['entry entry', 'entry'],
  ['start entry', ''],
  ['board start', 'start'],
])('a double click on %s is heard by "%s"', (presses, expected) => {
  const heard = listen('dblclick')
  for (const [index, id] of presses.split(' ').entries()) press(id, index + 1)
  expect(heard()).toBe(expected)
})

// The first keydown notes the control, and the later ones are repeats. When the focus moves to the
// field meanwhile, the field hears none of them, though it would hear its own.
test.each([
  ['start start', 'start'],
  ['next next', 'next next'],
  ['start yes', 'start'],
  ['name name', 'name name'],
  ['start name', 'start'],
])('of Enter held on %s counts %s', (places, expected) => {
  const heard = listen('keydown')
  const options = { key: 'Enter', bubbles: true, cancelable: true }
  for (const [index, id] of places.split(' ').entries())
    find(id).dispatchEvent(new KeyboardEvent('keydown', { ...options, repeat: index > 0 }))
  expect(heard()).toBe(expected)
})

test('a click by a key or by code counts each time', () => {
  const heard = listen('click')
  // Such clicks have the number 0, so neither the same button twice nor another one counts as a
  // second press.
  for (const id of ['start', 'start', 'yes']) find(id).click()
  expect(heard()).toBe('start start yes question')
})
