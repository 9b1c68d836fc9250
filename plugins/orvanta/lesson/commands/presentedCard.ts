import { getCardTargetId } from '../model/actions/runtime.ts'
import { findCardToNavigateTo } from '../model/findCardToNavigateTo.ts'
import type { Card, Lesson } from '../model/Lesson.ts'

const keyOf = (lessonId: string, classId = '') => `presented-card.${lessonId}.${classId}`
const read = (lessonId: string, classId?: string) => sessionStorage.getItem(keyOf(lessonId, classId)) ?? ''

/**
 * The card with which this tab presents a lesson to a class: the last one there, or the one that was being edited. It is kept
 * by its target id, which it also has in a copy of the lesson.
 */
export const presentedCard = {
  find: (lesson: Lesson, classId?: string): Card | undefined =>
    findCardToNavigateTo(lesson, undefined, { cardId: read(lesson.id, classId) }),
  keep: (lessonId: string, card: Card | undefined, classId?: string): void =>
    sessionStorage.setItem(keyOf(lessonId, classId), getCardTargetId(card) ?? ''),
  forget: (lessonId: string, classId?: string): void => sessionStorage.removeItem(keyOf(lessonId, classId)),
  /** The lesson is presented on a copy. */
  passOn(lessonId: string, copyId: string, classId?: string): void {
    const place = read(lessonId, classId)
    if (place) sessionStorage.setItem(keyOf(copyId, classId), place)
    this.forget(lessonId, classId)
  },
}
