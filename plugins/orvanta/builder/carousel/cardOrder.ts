import { isHiddenCard, isSegmentCard, isTeacherCard } from '#lesson/model/cardKinds.ts'
import type { Card } from '#lesson/model/Lesson.ts'

export const NO_NUMBER = -1

/** The first row that is shown has 0, and teacher cards count on from there. */
export function numberRows(cards: readonly Card[], hideSegments = false): { card: Card; number: number }[] {
  let counter = 0
  return cards
    .filter((card) => card && !(hideSegments && isSegmentCard(card)))
    .map((card) => ({ card, number: counter === 0 || isTeacherCard(card) ? counter++ : NO_NUMBER }))
}

/** The place of the last selected card, or -1. A student card has its teacher card's. */
export function currentPosition(cards: readonly Card[], selection: readonly { id: string }[]): number {
  const isSelected = (card: Card) => selection.some(({ id }) => id === card.id)
  return cards.findLastIndex((card) => isSelected(card) || card.tracks?.some(isSelected))
}

export function findDefaultCard(cards: readonly Card[], wantedId?: string): Card | undefined {
  const shown = cards.filter((card) => !isSegmentCard(card) && !isHiddenCard(card))
  return shown.find(({ id }) => id === wantedId) ?? shown[0]
}

/** Which card is selected when one has been removed from these: its teacher card, or the nearest one at its place. */
export function findSuccessor(cards: readonly Card[], removed: Card): Card | undefined {
  if (removed.teacherCard) return cards.find(({ id }) => id === removed.teacherCard?.id)
  const left = cards.filter(({ id }) => id !== removed.id)
  const place = cards.findIndex(({ id }) => id === removed.id)
  return left.slice(0, place + 1).findLast(isTeacherCard) ?? left.find(isTeacherCard)
}
