import { refCodeService } from '#foundation/services/RefCodeService.ts'
import type { Component, NewComponent } from './Component.ts'
import type { Card, NewCard } from './Lesson.ts'
import { isUnknownTypeId, learnComponentTypes, openCard, openComponent } from './storedForm.ts'

interface HasCards {
  cards?: NewCard[]
  coverCard?: NewCard
}

/** A stored card with the types of its components by name, where the back-end keeps ids. */
export async function decodeCard(card: NewCard): Promise<Card> {
  await learnTypesOf(componentsOf(card))
  return openCard(card)
}

/** The same for a component, or for a lesson or its drive entry. The record itself is changed, and is the answer. */
export function decodeComponentType<Stored extends HasCards>(lesson: Stored): Promise<Stored & { cards: Card[] }>
export function decodeComponentType(component: NewComponent): Promise<Component>
export async function decodeComponentType(record: HasCards | NewComponent): Promise<unknown> {
  const { cards, coverCard } = record as HasCards
  if (!cards && !coverCard && 'type' in record) {
    await learnTypesOf([record])
    return Object.assign(record, openComponent(record))
  }
  await learnTypesOf((cards ?? []).flatMap(componentsOf))
  const cover = coverCard?.components && { coverCard: await decodeCard(coverCard) }
  return Object.assign(record, { cards: (cards ?? []).map(openCard) }, cover)
}

function componentsOf({ components, tracks }: NewCard): NewComponent[] {
  return [...(components ?? []), ...(tracks ?? []).flatMap(componentsOf)]
}

/** Our own ids are known without asking, so that a lesson also opens without the network. */
async function learnTypesOf(components: NewComponent[]): Promise<void> {
  if (components.some(({ type }) => isUnknownTypeId(type)))
    learnComponentTypes(await refCodeService.fetchComponentTypes())
}
