import { type PointerPlace, type PointerRecord, pointerRecordsOf } from '../controls/createPointerEvents.ts'
import { followPointer } from '../controls/followPointer.ts'
import { isBoardTool } from './penAttributes.ts'

export interface PenListener {
  onDown(record: PointerRecord): void
  /** With all places that the pointer has been at since the last call. */
  onMove(identifier: number, places: PointerPlace[]): void
  /** A cancelled pointer has no place. */
  onUp(identifier: number, place?: PointerPlace): void
}

/** What a board's pen presses instead of writing on it. */
const NOT_FOR_WRITING = 'button, [role="button"], input, [data-layer^="toolbox"]'

/** Presses from the system and from the board's relay that are nearer than this, in pixels, are one contact. */
export const SAME_CONTACT = 12

/**
 * Hears all that writes: the browser's pointers on the layer, and the touches that `Board` makes. Those of the board's
 * pens and erasers count anywhere on the card, so that they write whatever the tool.
 */
export function listenToPens(layer: HTMLElement, card: Element, { onDown, onMove, onUp }: PenListener): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const pressed = new Map<number, { x: number; y: number; isBoard: boolean }>()

  function press(record: PointerRecord, isBoard: boolean): boolean {
    const { clientX: x, clientY: y } = record.pointer
    const isKnown = [...pressed.values()].some(
      (other) => other.isBoard !== isBoard && Math.hypot(other.x - x, other.y - y) < SAME_CONTACT,
    )
    if (isKnown) return false
    pressed.set(record.identifier, { x, y, isBoard })
    onDown(record)
    return true
  }

  function release(identifier: number, place?: PointerPlace): void {
    if (pressed.delete(identifier)) onUp(identifier, place)
  }

  function handlePointerDown(event: PointerEvent): void {
    if (event.button !== 0) return
    const record = { event, pointer: event, radiusX: 1, radiusY: 1, identifier: identifierOf(event) }
    if (press(record, false)) layer.setPointerCapture?.(event.pointerId)
  }

  function handlePointerMove(event: PointerEvent): void {
    if (!pressed.has(identifierOf(event))) return
    const places = event.getCoalescedEvents?.() ?? []
    onMove(identifierOf(event), places.length > 0 ? places : [event])
  }

  function handleTouchStart(event: Event): void {
    // The browser's own touches have come as pointer events already.
    if (event.isTrusted || !(event.target instanceof Element)) return
    const isOnLayer = layer.contains(event.target)
    for (const record of pointerRecordsOf(event)) {
      if (!isOnLayer && (!isBoardTool(record) || event.target.closest(NOT_FOR_WRITING))) continue
      event.stopPropagation()
      if (!press(record, true)) continue
      const stop = followPointer(record, {
        onMove: ({ identifier, pointer }) => onMove(identifier, [pointer]),
        onRelease: ({ identifier, pointer }) => end(identifier, pointer),
        onCancel: ({ identifier }) => end(identifier),
      })
      const end = (identifier: number, place?: PointerPlace) => {
        signal.removeEventListener('abort', stop)
        release(identifier, place)
      }
      signal.addEventListener('abort', stop)
    }
  }

  layer.addEventListener('pointerdown', handlePointerDown, { signal })
  layer.addEventListener('pointermove', handlePointerMove, { signal })
  layer.addEventListener('pointerup', (event) => release(identifierOf(event), event), { signal })
  layer.addEventListener('pointercancel', (event) => release(identifierOf(event)), { signal })
  layer.addEventListener('lostpointercapture', (event) => release(identifierOf(event)), { signal })
  card.addEventListener('touchstart', handleTouchStart, { capture: true, passive: true, signal })
  return () => listening.abort()
}

/** Below those of the mouse and of all touches, with which instruments and the board draw. */
const identifierOf = ({ pointerId }: PointerEvent) => -2 - Math.abs(pointerId)
