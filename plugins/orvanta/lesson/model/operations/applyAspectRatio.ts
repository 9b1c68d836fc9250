/*
 * Gives the cards of a lesson the size of an aspect ratio, and lists as property changes how two
 * lists of cards differ. The lesson itself is written to, but its styles and card list are
 * replaced rather than edited. The comparison counts on that: a card or component list that is the
 * same object on both sides is passed over unread.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import { getAspectRatioSize } from '../cardSizes.ts'
import { diffProperties } from '../diffProperties.ts'
import { getAllCards } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'
import type { PropertyChange } from '../PropertyChange.ts'
import { mapKeeping, withField } from './changeCard.ts'
import { resizeCard } from './resizeCard.ts'

export const ASPECT_RATIO = 'cardAspectRatio'

export interface StyleChanges {
  id: string
  styles: PropertyChange[]
}

export interface BlobChanges {
  id: string
  blob: PropertyChange[]
}

export interface CardsChanges {
  cardChanges: StyleChanges[]
  componentStyleChanges: StyleChanges[]
  componentBlobChanges: BlobChanges[]
}

/** Gives the lesson the ratio, and all its cards the ratio's size. */
export function setAspectRatio(lesson: Lesson, ratio: string, size: Size = getAspectRatioSize(ratio, lesson)): void {
  // A size left out has been worked out by now, while the lesson still had its former styles.
  lesson.styles = withField(lesson.styles ?? {}, ASPECT_RATIO, ratio)
  lesson.cards = mapKeeping(lesson.cards, (card) => resizeWithStudentCard(card, size))
}

export function resizeWithStudentCard(card: Card, size: Size): Card {
  // A card without tracks yields undefined here, which `withField` finds equal to what is there,
  // so no empty field is added.
  const tracks = card.tracks && mapKeeping(card.tracks, (track) => resizeCard(track, size))
  return withField(resizeCard(card, size), 'tracks', tracks)
}

/** How the styles and the content differ, of the cards and components that both lists have. */
export function listCardsChanges(before: readonly Card[], after: readonly Card[]): CardsChanges {
  const twins = new Map(getAllCards({ cards: before }).map((card) => [card.id, card]))
  const changes: CardsChanges = { cardChanges: [], componentStyleChanges: [], componentBlobChanges: [] }
  for (const card of getAllCards({ cards: after })) {
    const twin = twins.get(card.id)
    // A card without a twin is new and isn't listed.
    if (!twin || twin === card) continue
    const cardStyles = diffProperties(twin.styles, card.styles)
    if (cardStyles.length > 0) changes.cardChanges.push({ id: card.id, styles: cardStyles })
    if (twin.components === card.components) continue

    // Twins are sought within the same card only, so a component that has gone to another card
    // isn't listed.
    const components = new Map(twin.components.map((component) => [component.id, component]))
    for (const component of card.components) {
      const old = components.get(component.id)
      if (!old) continue
      const [styles, blob] = [diffProperties(old.styles, component.styles), diffProperties(old.blob, component.blob)]
      if (styles.length > 0) changes.componentStyleChanges.push({ id: component.id, styles })
      if (blob.length > 0) changes.componentBlobChanges.push({ id: component.id, blob })
    }
  }
  return changes
}
