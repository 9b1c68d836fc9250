import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { isHiddenCard, isSegmentCard } from '#lesson/model/cardKinds.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'

/** The class by which a print frame knows that the page is there. */
export const PRINTED_LESSON = 'ov-printed-lesson'

/** The one card that is named, or all that a class would see, each followed by its student card. */
export function printedCards(lesson: Lesson, cardId?: string): Card[] {
  if (cardId) return [findCardById(lesson, cardId) ?? []].flat()
  return lesson.cards
    .filter((card) => !isSegmentCard(card) && !isHiddenCard(card))
    .flatMap((card) => [card, ...(card.tracks ?? [])])
}

/** Nobody scrolls on paper: of a card that gathers several polls, each has a sheet of its own. */
export function sheetsOf(card: Card): Card[] {
  const polls = card.components.filter(({ type }) => type === COMPONENT_TYPE.POLL)
  if (polls.length < 2) return [card]
  const others = card.components.filter((component) => !polls.includes(component))
  return polls.map((poll) => ({ ...card, components: [poll, ...others] }))
}
