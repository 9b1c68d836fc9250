import { deriveHouseId, generateHouseId } from '#foundation/users/houseIds.ts'
import { createTargetId } from './actions/runtime.ts'
import type { Component, DocumentPage } from './Component.ts'
import type { Card } from './Lesson.ts'
import { asTopCard } from './operations/placeCards.ts'

/**
 * A copy for the place after the card. Its components keep their target ids, which only count on their own card. Under one
 * id everybody makes the same copy, so that a page can go on with it before the school has made it.
 */
export function cloneCard(card: Card, id = generateHouseId()): Card {
  const { assessmentSection: _, activityCount: __, transientId: ___, ...fields } = card
  const ids = new Map(card.components.map((component) => [component.id, deriveHouseId(id, component.id)]))
  return {
    ...fields,
    id,
    ordinal: card.teacherCard ? 0 : (card.ordinal ?? 0) + 1,
    styles: { ...card.styles, targetId: createTargetId(id) },
    components: card.components.map((component) => renameComponent(component, ids)),
    ...(card.tracks && {
      tracks: card.tracks.map((track) => cloneCard({ ...track, teacherCard: { id } }, deriveHouseId(id, track.id))),
    }),
  }
}

/** A copy for the lesson's own list, also of a card that a colleague has just put below another one. */
export const copyCard = (card: Card, id?: string): Card => cloneCard(asTopCard(card), id)

/** The component with new names for itself, a group's members, what a line is joined to and what ink is written on. */
export function renameComponent(component: Component, names: ReadonlyMap<string, string>): Component {
  const rename = (name: string) => names.get(name) ?? name
  const renamePage = (page: DocumentPage) => ({ ...page, document: rename(page.document) })
  const { transientId, components, joinHead, joinTail, onPage, erasedPages } = component.blob
  return {
    ...component,
    id: rename(component.id),
    blob: {
      ...component.blob,
      // A pasted shape is called by its own id.
      ...(transientId && { transientId: rename(transientId) }),
      ...(components && { components: components.map(rename) }),
      ...(joinHead && { joinHead: rename(joinHead) }),
      ...(joinTail && { joinTail: rename(joinTail) }),
      ...(onPage && { onPage: renamePage(onPage) }),
      ...(erasedPages && { erasedPages: erasedPages.map(renamePage) }),
    },
  }
}
