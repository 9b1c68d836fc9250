/** A finger or pen that the board has reported. Its record lasts as long as the page. */
export interface Contact {
  identifier: number
  /** The element under the contact when it went down. */
  target?: Element
  pressed: boolean
  lastEvent?: TouchType
  lastTime: number
  lastX: number
  lastY: number
  /** Half its width and height in pixels; 0 where the board doesn't tell. */
  radiusX: number
  radiusY: number
  /** The contact came up again without a move, and alone. */
  isClickEvent: boolean
  isPenEvent: boolean
  isTouchEvent: boolean
}

/** Where the board sees a contact, in the page's coordinates. */
export interface ContactPoint {
  id: number
  x: number
  y: number
  radiusX?: number
  radiusY?: number
  pressed: boolean
  isPenEvent: boolean
  isTouchEvent: boolean
  /** How many contacts are down on the whole board. */
  totalTouches: number
  time: number
}

export const TOUCH_TYPES = { start: 'touchstart', move: 'touchmove', end: 'touchend' } as const
export type TouchType = (typeof TOUCH_TYPES)[keyof typeof TOUCH_TYPES]

/** A hand trembles: only further moves count, in pixels. */
const TREMBLE = 3

export function createContact(identifier: number): Contact {
  return {
    identifier,
    pressed: false,
    lastTime: 0,
    lastX: 0,
    lastY: 0,
    radiusX: 0,
    radiusY: 0,
    isClickEvent: false,
    isPenEvent: false,
    isTouchEvent: false,
  }
}

/**
 * Notes in the contact where it is now, and tells which event of a touch screen that is, if any. A click takes a contact
 * that is alone on the board, or one that `clicksAmongOthers`.
 */
export function stepContact(
  contact: Contact,
  point: ContactPoint,
  findElement: (x: number, y: number) => Element | null,
  clicksAmongOthers = false,
): TouchType | undefined {
  const { x, y, pressed, time, isPenEvent, isTouchEvent, totalTouches, radiusX = 0, radiusY = 0 } = point
  const place = { lastTime: time, lastX: x, lastY: y, radiusX, radiusY }
  if (!contact.pressed) {
    const target = pressed && findElement(x, y)
    if (!target) return undefined
    const lastEvent = TOUCH_TYPES.start
    Object.assign(contact, place, { target, pressed, lastEvent, isClickEvent: false, isPenEvent, isTouchEvent })
    return lastEvent
  }
  if (pressed) {
    if (Math.max(Math.abs(x - contact.lastX), Math.abs(y - contact.lastY)) <= TREMBLE) return undefined
    const lastEvent = TOUCH_TYPES.move
    Object.assign(contact, place, { lastEvent, isClickEvent: false })
    return lastEvent
  }
  const isClickEvent = contact.lastEvent === TOUCH_TYPES.start && (clicksAmongOthers || totalTouches === 1)
  const lastEvent = TOUCH_TYPES.end
  Object.assign(contact, place, { pressed, lastEvent, isClickEvent })
  return lastEvent
}
