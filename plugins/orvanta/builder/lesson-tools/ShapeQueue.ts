/*
 * Sends shapes to their card in batches: picks at 0, 100 and 200 ms send the first at once and the
 * other two together at 350.
 */
import type { EditHandler } from '#lesson/commands/sendEdit.ts'
import { ToolEvents } from '#lesson/commands/ToolEvents.ts'
import type { NewComponent } from '#lesson/model/Component.ts'

const PAUSE = 350

/** Adds a shape at once, and those that follow it quickly together, when the pause after it is over. */
export class ShapeQueue {
  private waiting?: { emit: EditHandler; cardId: string; shapes: NewComponent[] }
  private timer?: ReturnType<typeof setTimeout>

  add(emit: EditHandler, cardId: string, shape: NewComponent): void {
    // What waits for another card goes out first, with its own handler and card id, so a batch
    // never mixes cards.
    if (this.waiting?.cardId !== cardId) this.flush()
    this.waiting = { emit, cardId, shapes: [...(this.waiting?.shapes ?? []), shape] }
    if (this.timer !== undefined) return
    this.flush()
    this.timer = setTimeout(() => {
      this.timer = undefined
      this.flush()
    }, PAUSE)
  }

  /**
   * An arrow field, so that it keeps `this` when it is passed on as a bare callback.
   */
  readonly flush = (): void => {
    if (!this.waiting) return
    const { emit, cardId, shapes } = this.waiting
    this.waiting = undefined
    ToolEvents.createComponents(emit, shapes.with(-1, { ...shapes.at(-1)!, _focusOnCreate: true }), cardId)
  }
}
