/*
 * Makes touch and mouse input for tests from plain places. Events are dispatched inside `act`, so
 * React has applied its updates before the next one goes out, and a drag is a press, a single move
 * and a release.
 */
import { act } from 'react'

type Place = readonly [x: number, y: number]

const placed = ([x, y]: Place) => ({ clientX: x, clientY: y, pageX: x, pageY: y })

/** For tests: a touch as `Board` makes it. */
export function boardTouch(target: Element, type: string, place: Place, contact: Partial<Touch> = {}): void {
  // The contact comes last, so a test can replace the identifier or any coordinate.
  const changedTouches = [{ identifier: 1, target, ...placed(place), ...contact }]
  const touches = { changedTouches, touches: changedTouches }
  // A plain event that carries the touch lists as added properties, so no `TouchEvent` constructor
  // is needed.
  const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), touches)
  act(() => void target.dispatchEvent(event))
}

export function boardDrag(target: Element, from: Place, to: Place, contact?: Partial<Touch>): void {
  boardTouch(target, 'touchstart', from, contact)
  boardTouch(target, 'touchmove', to, contact)
  boardTouch(target, 'touchend', to, contact)
}

export function mouse(target: Element, type: string, place: Place, keys: MouseEventInit = {}): void {
  act(
    () =>
      void target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, ...placed(place), ...keys })),
  )
}

/** Without a goal it is a click. */
export function mouseDrag(target: Element, from: Place, to = from, keys?: MouseEventInit): void {
  mouse(target, 'mousedown', from, keys)
  // Move and release go to the body, not the target, so only listeners on the body or above it get
  // them.
  mouse(document.body, 'mousemove', to, keys)
  mouse(document.body, 'mouseup', to, keys)
}
