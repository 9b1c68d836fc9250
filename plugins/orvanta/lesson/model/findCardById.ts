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
  return findPlace(lesson, componentId)?.card
}

export function findComponentById(lesson: Cards, componentId: string | undefined): Component | undefined {
  return findPlace(lesson, componentId)?.component
}

interface Place {
  card: Card
  component: Component
}

type Places = ReadonlyMap<string | undefined, Place>

function findPlace(lesson: Cards, componentId: string | undefined): Place | undefined {
  const places = lesson?.cards && listPlaces(lesson.cards)
  if (places) return places.get(componentId)
  for (const card of getAllCards(lesson)) {
    const component = card.components.find(({ id }) => id === componentId)
    if (component) return { card, component }
  }
  return undefined
}

/** Walks through all cards that take longer than a list of what lies on which. */
const MANY = 15
/** A change gives a lesson another list of cards. */
const walks = new WeakMap<readonly Card[], { count: number; places?: Places }>()

/** Where each component lies, once a message that names thousands asks for one after the other. */
function listPlaces(cards: readonly Card[]): Places | undefined {
  const known = walks.get(cards) ?? { count: 0 }
  walks.set(cards, known)
  known.count += 1
  if (known.count > MANY && !known.places) {
    const places = new Map<string | undefined, Place>()
    for (const card of getAllCards({ cards })) {
      for (const component of card.components)
        if (!places.has(component.id)) places.set(component.id, { card, component })
    }
    known.places = places
  }
  return known.places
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
