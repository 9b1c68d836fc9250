import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { ComponentEditingService } from '#lesson/commands/ComponentEditingService.ts'
import { type EditHandlers, sendEdit } from '#lesson/commands/sendEdit.ts'

/** How long ink that was just committed gets to become the newest step. */
export const HISTORY_DELAY = 500

/** Undoes or redoes one step, for a button. */
export function stepHistory(src: EditHandlers, isRedo = false): void {
  ComponentEditingService.commitAnnotation()
  setTimeout(() => sendEdit(src.onCardEvent, { src, type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo } }), HISTORY_DELAY)
}
