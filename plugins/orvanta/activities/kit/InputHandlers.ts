import type { Point } from './DisplayObject.ts'

/** Pointers are given in the stage's own pixels. The kit moves nothing by itself. */
export interface InputHandlers {
  onPress?(pointer: Point): void
  /** Without it, a pointer that moves on is cancelled here and presses the nearest holder that can be dragged. */
  onDrag?(pointer: Point): void
  onRelease?(pointer: Point): void
  /** The press has ended without a release, and counts nothing. */
  onCancel?(): void
  /** Enter, the space bar or a screen reader's click. */
  onActivate?(): void
  /** Asked from the focused object outwards, until one says that it has taken the key. */
  onKey?(event: KeyboardEvent): boolean
  /** Likewise. The distance is in pixels, down or right. */
  onWheel?(distance: number): boolean
}
