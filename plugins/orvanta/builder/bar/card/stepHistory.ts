import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { ComponentEditingService } from '#lesson/commands/ComponentEditingService.ts'
import { type EditHandlers, sendEdit } from '#lesson/commands/sendEdit.ts'

/** Undoes or redoes one step, for a button. Not later: a stroke drawn meanwhile would be taken for that step. */
export function stepHistory(src: EditHandlers, isRedo = false): void {
  ComponentEditingService.commitAnnotation()
  void sendEdit(src.onCardEvent, { src, type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo } })
}
