/*
 * Dresses a plain bubbling event with the lists that touch handlers read. The changed contact has
 * to be stepped before this is called, because its `pressed` decides whether it still counts as
 * down.
 */
import type { Contact, TouchType } from './stepContact.ts'

/** The event that a touch screen would give. Not every browser lets pages make its own touch events. */
export function createTouchEvent(
  type: TouchType,
  changed: Contact,
  contacts: readonly Contact[],
  screenPlace: { left: number; top: number },
): Event {
  const toTouch = ({ target, identifier, lastX, lastY, radiusX, radiusY, isPenEvent, isTouchEvent }: Contact) => ({
    target,
    identifier,
    clientX: lastX,
    clientY: lastY,
    screenX: lastX + screenPlace.left,
    screenY: lastY + screenPlace.top,
    radiusX,
    radiusY,
    isPenEvent,
    isTouchEvent,
  })
  // A contact that just came up is missing here, and so from `touches` and `targetTouches`, but
  // still stands in `changedTouches`.
  const down = contacts.filter(({ pressed }) => pressed)
  const { target, lastX, lastY, lastTime, isClickEvent, isPenEvent, isTouchEvent } = changed
  return Object.assign(new Event(type, { bubbles: true, cancelable: true, composed: true }), {
    changedTouches: [{ ...toTouch(changed), pageX: lastX, pageY: lastY }],
    touches: down.map(toTouch),
    targetTouches: down.filter((contact) => contact.target === target).map(toTouch),
    time: lastTime,
    el: target,
    isClickEvent,
    isPenEvent,
    isTouchEvent,
  })
}
