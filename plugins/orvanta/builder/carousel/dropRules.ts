import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import { hasLBA, isPollCard, isStudentCard, isTeacherCard } from '#lesson/model/cardKinds.ts'
import type { Card } from '#lesson/model/Lesson.ts'

/** A card, or the empty student place of a teacher card. */
export type DropTarget = Card | { id?: undefined; teacherCard: Card }

/**
 * The move that dropping one card on another comes to: it goes right after the target, or into an empty student place.
 * Nothing where the drop is refused or would change nothing.
 */
export function moveOf(
  cards: readonly Card[],
  card: Card,
  target: DropTarget,
  hasOthersOn: (card: Card) => boolean,
): EditEvent | undefined {
  const teacherId = card.teacherCard?.id
  const from = teacherId ?? cards[cards.findIndex(({ id }) => id === card.id) - 1]?.id
  if (!from) return undefined
  const move = (type: string, to: string) => ({ type, data: { card, from, to } })

  if (target.id === undefined) {
    const to = target.teacherCard.id
    if (hasOthersOn(card) || to === card.id) return undefined
    if (teacherId) return move(CARD_EVENT.MOVE_STUDENT_CARD, to)
    const isFree = isTeacherCard(card) && !hasLBA(card) && !card.tracks?.length
    return isFree ? move(CARD_EVENT.SWAP_TEACHER_TO_STUDENT, to) : undefined
  }
  if (isStudentCard(target) || target.id === card.id) return undefined
  if (!teacherId) return target.id === from ? undefined : move(CARD_EVENT.REORDER_CARD, target.id)
  return isPollCard(target) || hasOthersOn(card) ? undefined : move(CARD_EVENT.SWAP_STUDENT_TO_TEACHER, target.id)
}
