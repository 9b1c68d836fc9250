/** Where a mouse or a finger is. */
export interface PointerPlace {
  clientX: number
  clientY: number
  pageX: number
  pageY: number
}

/** A press, move or release, whether of the mouse, a finger or a board's pen. */
export interface PointerRecord {
  event: Event
  pointer: PointerPlace
  radiusX: number
  radiusY: number
  identifier: number
}

export const MOUSE_ID = -1

export interface PointerEventsOptions {
  onPointerDown?: (record: PointerRecord) => void
  onPointerMove?: (record: PointerRecord) => void
  onPointerUp?: (record: PointerRecord) => void
  /** Names the handlers as the document names its events. */
  dom?: boolean
  /** Of touch events only. */
  preventDefault?: boolean
}

type Handler = (event: Event | { nativeEvent: Event }) => void

const HANDLER_NAMES = {
  onPointerDown: ['onMouseDown', 'onTouchStart'],
  onPointerMove: ['onMouseMove', 'onTouchMove'],
  onPointerUp: ['onMouseUp', 'onTouchEnd'],
} as const

/** Mouse and touch handlers for one element. A board raises touch events only, so pointer events wouldn't do. */
export function createPointerEvents(options: PointerEventsOptions): Record<string, Handler> {
  const handlers: Record<string, Handler> = {}
  for (const phase of ['onPointerDown', 'onPointerMove', 'onPointerUp'] as const) {
    const callback = options[phase]
    if (!callback) continue
    for (const name of HANDLER_NAMES[phase]) {
      handlers[options.dom ? name.slice(2).toLowerCase() : name] = (given) => {
        const event = 'nativeEvent' in given ? given.nativeEvent : given
        if (options.preventDefault && isTouchEvent(event)) event.preventDefault()
        for (const record of pointerRecordsOf(event)) callback(record)
      }
    }
  }
  return handlers
}

/** One record for the mouse, and one for each finger that has changed. */
export function pointerRecordsOf(event: Event): PointerRecord[] {
  if (!isTouchEvent(event)) {
    return [{ event, pointer: event as MouseEvent, radiusX: 1, radiusY: 1, identifier: MOUSE_ID }]
  }
  return Array.from(event.changedTouches, (touch) => {
    const { radiusX, radiusY, identifier } = touch
    return { event, pointer: touch, radiusX, radiusY, identifier }
  })
}

/** The board's events aren't instances of `TouchEvent`. */
export function isTouchEvent(event: Event): event is TouchEvent {
  return 'changedTouches' in event
}

/** With Shift a press adds to the selection. */
export function isAdding({ event }: PointerRecord): boolean {
  return 'shiftKey' in event && event.shiftKey === true
}

/** Any touch is; of the mouse's buttons only the first. */
export function isPrimaryPress(event: Event): boolean {
  return isTouchEvent(event) || !(event as MouseEvent).button
}
