import { isStudentCard } from '../cardKinds.ts'
import { findCardById, findCardOfComponent } from '../findCardById.ts'
import type { Lesson } from '../Lesson.ts'
import type { LessonMessage } from './LessonMessage.ts'
import { changedByMessage } from './namedByMessage.ts'

/** Keys of texts. The server sends them, and a page rejects with their texts. */
export const LESSON_REFUSAL = Object.freeze({
  /** What was to be changed has been removed, as the teacher can see: there is nothing to tell. */
  GONE: 'lesson.error.gone',
  /** What was to be removed has something on it that its remover hadn't seen. */
  CHANGED_SINCE: 'lesson.error.changedSince',
  NOT_SAVED: 'lesson.error.notSaved',
  TOO_LARGE: 'lesson.error.tooLarge',
  /** Until something is deleted. */
  NO_ROOM: 'lesson.error.noRoom',
  ACCESS_DENIED: 'lesson.openCollaboration.accessDenied',
  SHARING_DENIED: 'lesson.openCollaboration.notAllowed',
  CARD_NOT_FOUND: 'lesson.error.removeCard.cardNotFound',
  CARD_IN_USE: 'lesson.error.removeCard.otherUser',
  CARD_NOT_REMOVED: 'lesson.error.removeCard.generic',
})

/** Characters in one message of a student. Pages upload pictures, and name only their addresses. */
export const LONGEST_OF_STUDENT = 1_000_000
/** The same for everybody: the server cuts a connection that brings more, and would do so at every try. */
export const LONGEST_MESSAGE = 4_000_000

/** Why a message can't be applied to this lesson, if it can't. Removing what is gone already is no fault. */
export function findRefusal(lesson: Lesson, message: LessonMessage): string | undefined {
  const { type, data, clonedCard } = message
  const needCard = (id: string | undefined) => (findCardById(lesson, id) ? undefined : LESSON_REFUSAL.CARD_NOT_FOUND)

  switch (type) {
    case 'cardRemove':
      return lesson.cards[0]?.id === data.id ? LESSON_REFUSAL.CARD_NOT_REMOVED : undefined
    case 'cardCreate': {
      if (!isStudentCard(data.card) || findCardById(lesson, data.card.id)) return undefined
      // Two editors have given one card a student card: the first one's may have something on it by now.
      const isTaken = findCardById(lesson, data.card.teacherCard?.id)?.tracks?.length
      return isTaken ? LESSON_REFUSAL.NOT_SAVED : needCard(data.card.teacherCard?.id)
    }
    case 'cardClone':
      return clonedCard ? undefined : needCard(data.id)
    case 'cardNoteUpdate':
      return needCard(data.id)
    case 'cardAddAnnotations':
    case 'componentCreate':
    case 'componentGroupCreate':
      return needCard(data.cardId)
    case 'cardUpdate':
    case 'cardStylesUpdate':
    case 'cardComponentsSort':
      return needCard(data.id) && LESSON_REFUSAL.GONE
    default: {
      const changed = changedByMessage(message)
      const isGone = changed.length > 0 && !changed.some((id) => findCardOfComponent(lesson, id))
      return isGone ? LESSON_REFUSAL.GONE : undefined
    }
  }
}
