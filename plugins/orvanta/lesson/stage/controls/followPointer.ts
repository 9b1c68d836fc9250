import { isTouchEvent, type PointerRecord, pointerRecordsOf } from './createPointerEvents.ts'

export interface PointerFollower {
  onMove(record: PointerRecord): void
  onRelease(record: PointerRecord): void
  /** The system has taken the touch away. */
  onCancel(record: PointerRecord): void
}

/** Follows one pressed pointer, and no other, until it lets go or the answer is called. */
export function followPointer(
  { event, identifier }: Pick<PointerRecord, 'event' | 'identifier'>,
  { onMove, onRelease, onCancel }: PointerFollower,
): () => void {
  const following = new AbortController()
  const stop = () => following.abort()
  const isTouch = isTouchEvent(event)
  // A touch keeps telling the element that it began on, even after that has left the page.
  const source = (isTouch && event.target) || window

  function listen(type: string, callback: (record: PointerRecord) => void, isLast: boolean): void {
    const listener = (next: Event) => {
      const record = pointerRecordsOf(next).find((changed) => changed.identifier === identifier)
      if (!record) return
      if (isTouch && !isLast && next.cancelable) next.preventDefault()
      if (isLast) stop()
      callback(record)
    }
    source.addEventListener(type, listener, { capture: true, passive: false, signal: following.signal })
  }

  listen(isTouch ? 'touchmove' : 'mousemove', onMove, false)
  listen(isTouch ? 'touchend' : 'mouseup', onRelease, true)
  if (isTouch) listen('touchcancel', onCancel, true)
  return stop
}
