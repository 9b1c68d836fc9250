import type { PointerPlace, PointerRecord } from './createPointerEvents.ts'
import { followPointer } from './followPointer.ts'

export interface DragFollower {
  onMove(place: PointerPlace): void
  onDrop(place: PointerPlace): unknown
  /** The pointer has let go where it pressed. */
  onTap?(): void
  onCancel?(): void
  /** However it has ended, and after the others. */
  onEnd?(): void
}

/** A hand trembles: a press is a drag only once it has come this far, in pixels. */
const TREMBLE = 3

/** Tells a drag from a tap. The answer stops following, without a call. */
export function followDrag(press: PointerRecord, follower: DragFollower): () => void {
  const { clientX, clientY } = press.pointer
  let isDrag = false
  const hasLeft = (place: PointerPlace) => Math.hypot(place.clientX - clientX, place.clientY - clientY) > TREMBLE
  function end(last: () => unknown): void {
    try {
      last()
    } finally {
      follower.onEnd?.()
    }
  }
  return followPointer(press, {
    onMove({ pointer }) {
      isDrag ||= hasLeft(pointer)
      if (isDrag) follower.onMove(pointer)
    },
    onRelease: ({ pointer }) => end(() => (isDrag || hasLeft(pointer) ? follower.onDrop(pointer) : follower.onTap?.())),
    onCancel: () => end(() => follower.onCancel?.()),
  })
}
