/*
 * Runs a message through the model, then compares the cards before and after, so that a card whose
 * look changed carries a fresh `lastModified`. When the message leaves the same `cards` array, the
 * comparison is skipped.
 */
import type { Card, Lesson } from '../../model/Lesson.ts'
import { applyLessonMessage } from '../../model/messages/applyLessonMessage.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'

/** A card that has only moved looks as it did. */
const PLACE = new Set(['ordinal', 'segment', 'tracks'])

let lastStamp = 0

/** Applies a message, and stamps `lastModified` on the cards that look different afterwards. */
export function applyOnPage(lesson: Lesson, message: LessonMessage): Lesson {
  const next = applyLessonMessage(lesson, message)
  return next.cards === lesson.cards ? next : stampChangedCards(lesson, next)
}

export function stampChangedCards(
  before: Lesson,
  after: Lesson,
  isSame: (a: unknown, b: unknown) => boolean = Object.is,
): Lesson {
  // Strictly rising even within one millisecond: with a last stamp of 1000 and a clock at 1000,
  // this gives 1001.
  lastStamp = Math.max(Date.now(), lastStamp + 1)
  const stampAll = (cards: Card[], twins: Card[] = []): Card[] =>
    cards.map((card, index) => {
      // The same position is tried first; the search by id finds cards that have moved.
      const twin = twins[index]?.id === card.id ? twins[index] : twins.find(({ id }) => id === card.id)
      if (twin === card) return card
      // Keys of both sides count, so a field that was removed is a change too.
      const fields = Object.keys({ ...twin, ...card }).filter((field) => !PLACE.has(field) && field !== 'lastModified')
      const looksSame = twin && fields.every((field) => isSame(twin[field], card[field]))
      const lastModified = looksSame ? twin.lastModified : lastStamp
      const tracks = card.tracks === twin?.tracks ? card.tracks : card.tracks && stampAll(card.tracks, twin?.tracks)
      return { ...card, ...(lastModified && { lastModified }), ...(tracks && { tracks }) }
    })
  return { ...after, cards: stampAll(after.cards, before.cards) }
}
