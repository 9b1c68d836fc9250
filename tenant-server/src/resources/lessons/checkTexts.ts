import { findCardById, getAllCards } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { refusal } from '../../http/refusal.ts'

/** Tags of all texts on a card beside the longest, or three times as many letters. Twelve long essays have far fewer. */
const MOST_ON_CARD = 30_000

/** Letters that take a page as long as a tag, however they are styled. */
const LETTERS_PER_TAG = 3

interface Cards {
  cards: readonly Card[]
}

/**
 * A page lays all texts of a card out at once. However they are styled, each letter and each tag takes a line at most, so
 * their number bounds the time. One long text may be a whole chapter: a page lays it out by its paragraphs.
 */
export function checkTexts(before: Cards | undefined, after: Cards): void {
  for (const card of getAllCards(after)) {
    const old = findCardById(before, card.id)
    if (card.components === old?.components) continue
    const size = sizeOf(card)
    if (size > MOST_ON_CARD && size > (old ? sizeOf(old) : 0)) throw refusal(409, LESSON_REFUSAL.TOO_LARGE)
  }
}

function sizeOf({ components }: Card): number {
  const sizes = components.map(({ blob }) => (typeof blob?.content === 'string' ? weigh(blob.content) : 0))
  return sizes.reduce((sum, size) => sum + size, 0) - Math.max(0, ...sizes)
}

function weigh(html: string): number {
  const letters = html.replace(/<[^<>]*>/g, '').length
  const tags = html.match(/<[^<>]*>/g)?.length ?? 0
  return tags + letters / LETTERS_PER_TAG
}
