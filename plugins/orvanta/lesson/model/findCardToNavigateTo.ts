/*
 * Turns a navigation action into a card, or undefined where none fits. Relative moves search the
 * lesson's own list from the current card's place, which for a student card is its teacher card's.
 */
import { CARD_NAVIGATION, getCardTargetId } from './actions/runtime.ts'
import { isHiddenCard, isSegmentCard } from './cardKinds.ts'
import { findCardById, findCardIndex, getAllCards } from './findCardById.ts'
import type { Card, Lesson } from './Lesson.ts'

/** Where a go-to-card action leads. It steps over segments and hidden cards, unless it names one. */
export function findCardToNavigateTo(
  lesson: Lesson,
  currentCardId: string | undefined,
  { type = CARD_NAVIGATION.CARD, cardId }: { type?: string; cardId?: string },
  isPassed: (card: Card) => boolean = () => false,
): Card | undefined {
  const isShown = (card: Card) => !isSegmentCard(card) && !isHiddenCard(card) && !isPassed(card)
  const place = findCardIndex(lesson, currentCardId)
  switch (type) {
    case CARD_NAVIGATION.FIRST:
      return lesson.cards.find(isShown)
    case CARD_NAVIGATION.LAST:
      return lesson.cards.findLast(isShown)
    case CARD_NAVIGATION.NEXT:
      return lesson.cards.slice(place + 1).find(isShown)
    case CARD_NAVIGATION.PREV:
      // An unknown current card has place -1. Without the `Math.max`, `slice(0, -1)` would search
      // nearly the whole lesson; now nothing is found, while NEXT starts at the first card.
      return lesson.cards.slice(0, Math.max(place, 0)).findLast(isShown)
    default:
      return getAllCards(lesson).find((card) => getCardTargetId(card) === cardId) ?? findCardById(lesson, cardId)
  }
}
