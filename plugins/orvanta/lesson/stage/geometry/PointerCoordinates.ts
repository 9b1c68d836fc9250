// Kept for its names: nothing in the product uses this file.

import type { Point } from './Point.ts'

interface Contact {
  identifier: number
  pageX: number
  pageY: number
}

interface InputEvent {
  type: string
  pageX?: number
  pageY?: number
  changedTouches?: ArrayLike<Contact>
}

const TOUCH_EVENTS = /^touch(start|move|end|cancel)$/
const MOUSE_EVENTS = /^(click|mouse(down|up|move|over|out|enter|leave))$/

export const PointerCoordinates = {
  /** Where in the page a mouse or touch event happened. Only for the mouse is the element's offset taken off. */
  evtToXY(event: InputEvent, identifier?: number, { offsetLeft = 0, offsetTop = 0 } = {}): Point {
    if (MOUSE_EVENTS.test(event.type)) return { x: (event.pageX ?? 0) - offsetLeft, y: (event.pageY ?? 0) - offsetTop }
    const touch = TOUCH_EVENTS.test(event.type) && PointerCoordinates.getTouchFromIdentifier(event, identifier)
    return touch ? { x: touch.pageX, y: touch.pageY } : { x: 0, y: 0 }
  },

  getTouchFromIdentifier(event: InputEvent, identifier?: number): Contact | false {
    const touches = Array.from(event.changedTouches ?? [])
    if (identifier === undefined) return touches[0] ?? false
    return (identifier >= 0 && touches.find((touch) => touch.identifier === identifier)) || false
  },
}
