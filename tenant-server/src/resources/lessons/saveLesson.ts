import { getCardKind } from '#lesson/model/cardKinds.ts'
import { getLessonCardSize } from '#lesson/model/cardSizes.ts'
import { cloneCard } from '#lesson/model/cloneCard.ts'
import { findCardById, findCardIndex } from '#lesson/model/findCardById.ts'
import type { Card, Lesson, NewCard, NewLesson } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { diffCards, diffLessons } from '#lesson/model/messages/diffLessons.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { resizeWithStudentCard } from '#lesson/model/operations/applyAspectRatio.ts'
import { openCard, storeCard } from '#lesson/model/storedForm.ts'
import { refusal } from '../../http/refusal.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { copyActivitiesOnCard } from '../learningActivities/inLessons.ts'
import { changeLesson, type Editor } from './changeLesson.ts'
import { readLesson } from './records.ts'
import { INVALID_LESSON } from './rights.ts'
import { readCards } from './storeLesson.ts'

/** Makes a stored lesson like the one that a page has sent whole. Without `cards` its cards stay. */
export function saveLesson(editor: Editor, entry: Entry, sent: NewLesson): void {
  const stored = requireContent(editor, entry)
  const { cardAspectRatio } = sent.styles ?? {}
  const messages: LessonMessage[] = [toPropertiesMessage(sent)]
  if (cardAspectRatio && cardAspectRatio !== stored.styles?.cardAspectRatio) {
    messages.push({ type: 'lessonAspectRatioUpdate', data: { styles: { cardAspectRatio } } })
  }
  if (sent.theme && sent.theme.id !== stored.theme?.id) {
    messages.push({ type: 'lessonThemeUpdate', data: { themeId: sent.theme.id } })
  }
  const lesson = messages.reduce<Lesson>(applyLessonMessage, stored)
  const wanted = {
    ...lesson,
    cards: sent.cards ? readCards(sent) : lesson.cards,
    coverCard: sent.coverCard ?? lesson.coverCard,
  }
  changeLesson(editor, entry, [...messages, ...diffLessons(lesson, wanted)])
}

export function toPropertiesMessage({ cards: _, ...properties }: NewLesson): LessonMessage {
  return { type: 'lessonMetaUpdate', data: { properties } }
}

/** Adds a card at its ordinal, or makes the stored one like it. Answers with the card as it is stored. */
export function saveCard(editor: Editor, entry: Entry, sent: NewCard): Card {
  const lesson = requireContent(editor, entry)
  const card = openCard(storeCard(sent))
  const stored = findCardById(lesson, card.id)
  const messages: LessonMessage[] = []
  if (!stored) messages.push({ type: 'cardCreate', data: { id: card.id, card } })
  else if (stored.teacherCard || !card.type || getCardKind(card) === getCardKind(stored))
    messages.push(...diffCards(stored, card))
  else {
    // It has become a card of another kind, as the card of a quick poll does.
    const afterId = lesson.cards[findCardIndex(lesson, card.id) - 1]?.id
    messages.push({ type: 'cardRemove', data: { id: card.id } })
    messages.push({ type: 'cardCreate', data: { id: card.id, card: { tracks: stored.tracks, ...card }, afterId } })
  }
  changeLesson(editor, entry, messages)
  return requireCard(editor, entry, card.id)
}

/**
 * The copy of a card from the lesson `source` becomes the last one, at the lesson's card size. A student card's becomes a
 * teacher card.
 */
export function appendCopy(editor: Editor, entry: Entry, source: Entry, original: Card): Card {
  const lesson = requireContent(editor, entry)
  const copy = resizeWithStudentCard(cloneCard(original), getLessonCardSize(lesson))
  const whole: Card = copy.teacherCard ? { ...copy, type: 'TEACHER', teacherCard: null } : copy
  const afterId = lesson.cards.at(-1)?.id
  return editor.db.together(() => {
    const card = source.id === entry.id ? whole : copyActivitiesOnCard(editor, source, whole, entry)
    changeLesson(editor, entry, [{ type: 'cardCreate', data: { id: card.id, card, afterId } }])
    return requireCard(editor, entry, card.id)
  })
}

function requireContent({ db }: Editor, entry: Entry): Lesson {
  const lesson = readLesson(db, entry.objectId)
  if (!lesson) throw refusal(403, INVALID_LESSON)
  return lesson
}

function requireCard(editor: Editor, entry: Entry, id: string): Card {
  const card = findCardById(requireContent(editor, entry), id)
  if (!card) throw refusal(400, 'lesson.error.notSaved')
  return card
}
