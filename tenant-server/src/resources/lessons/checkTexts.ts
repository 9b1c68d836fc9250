import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { refusal } from '../../http/refusal.ts'
import { MOST_ON_CARD, workOfTexts } from '../../richText/workOfTexts.ts'

interface Cards {
  cards: readonly Card[]
}

/** A learner's card holds no more texts than a page lays out at once. What there was before may stay, or get shorter. */
export function checkTexts(before: Cards | undefined, after: Cards): void {
  const twins = new Map(getAllCards(before).map((card) => [card.id, card]))
  for (const card of getAllCards(after)) {
    const old = twins.get(card.id)
    if (card.components === old?.components) continue
    const work = workOfTexts(card.components)
    if (work > MOST_ON_CARD && work > workOfTexts(old?.components)) throw refusal(409, LESSON_REFUSAL.TOO_LARGE)
  }
}
