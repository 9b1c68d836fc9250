import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { type EditHandler, sendEdit } from '#lesson/commands/sendEdit.ts'
import { CARD_NAVIGATION } from '#lesson/model/actions/runtime.ts'
import type { Card } from '#lesson/model/Lesson.ts'

/** Goes to the "next" or "previous" card that the class may see. The teacher's other devices follow. */
export function navigate(onCardEvent: EditHandler | undefined, direction: string): Promise<void> {
  const type = direction === 'next' ? CARD_NAVIGATION.NEXT : CARD_NAVIGATION.PREV
  return sendEdit(onCardEvent, { type: CARD_EVENT.NAVIGATE, data: { type, sync: true } })
}

export function selectCard(onCardEvent: EditHandler | undefined, card: Card): Promise<void> {
  return sendEdit(onCardEvent, {
    type: CARD_EVENT.SELECTION_CHANGE,
    data: { card, sync: true, replaceSelection: true },
  })
}
