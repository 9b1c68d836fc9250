import type { Component } from './Component.ts'
import { isSegmentCard } from './cardKinds.ts'
import type { Card } from './Lesson.ts'

type Cards = { cards?: readonly Card[] } | null | undefined

/** Student cards are found too. */
export function findCardById(lesson: Cards, id: string | null | undefined): Card | undefined {
  return id ? findCard(lesson, (card) => card.id === id) : undefined
}

/** The card's place in the lesson, or -1. A student card has its teacher card's. */
export function findCardIndex(lesson: Cards, id: string | null | undefined): number {
  return lesson?.cards?.findIndex((card) => card.id === id || card.tracks?.some((track) => track.id === id)) ?? -1
}

/** The segment in which a card lies; a segment lies in itself. */
export function findSegmentCardFromCardId(lesson: Cards, id: string | null | undefined): Card | undefined {
  return lesson?.cards?.slice(0, findCardIndex(lesson, id) + 1).findLast(isSegmentCard)
}

export function findCardOfComponent(lesson: Cards, componentId: string | undefined): Card | undefined {
  const holders = lesson?.cards && listHolders(lesson.cards)
  if (holders) return holders.get(componentId)
  return findCard(lesson, (card) => card.components.some(({ id }) => id === componentId))
}

/** Walks through all cards that take longer than a list of what lies on which. */
const MANY = 15
/** A change gives a lesson another list of cards. */
const walks = new WeakMap<readonly Card[], { count: number; holders?: ReadonlyMap<string | undefined, Card> }>()

/** The card of each component, once a message that names thousands asks for one after the other. */
function listHolders(cards: readonly Card[]): ReadonlyMap<string | undefined, Card> | undefined {
  const known = walks.get(cards) ?? { count: 0 }
  walks.set(cards, known)
  known.count += 1
  if (known.count > MANY && !known.holders) {
    const holders = new Map<string | undefined, Card>()
    for (const card of getAllCards({ cards })) {
      for (const { id } of card.components) if (!holders.has(id)) holders.set(id, card)
    }
    known.holders = holders
  }
  return known.holders
}

export function findComponentById(lesson: Cards, componentId: string | undefined): Component | undefined {
  return findCardOfComponent(lesson, componentId)?.components.find(({ id }) => id === componentId)
}

/** Every card, each followed by its student card. */
export function getAllCards(lesson: Cards): Card[] {
  const all: Card[] = []
  for (const card of lesson?.cards ?? []) all.push(card, ...(card.tracks ?? []))
  return all
}

function findCard(lesson: Cards, matches: (card: Card) => boolean): Card | undefined {
  for (const card of lesson?.cards ?? []) {
    const found = matches(card) ? card : card.tracks?.find(matches)
    if (found) return found
  }
  return undefined
}
