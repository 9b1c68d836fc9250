import { applyChanges } from '#lesson/model/applyChanges.ts'
import type { Component } from '#lesson/model/Component.ts'
import { diffProperties } from '#lesson/model/diffProperties.ts'
import { findComponentById, getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'

/**
 * How a component differs on a board from the lesson as it is written. With neither version, the component or the card of
 * that id was made there to stay in the lesson, and so does all that is done to it.
 */
export interface BoardChange {
  id: string
  cardId: string
  /** As it was written when the board has last changed it; none for what came there. */
  was?: Component
  /** As the board has left it; none for what was removed there. */
  became?: Component
}

export const isMadeToStay = (change: BoardChange | undefined) => change !== undefined && !change.was && !change.became

/** The lesson as a board shows it, with all that has been edited meanwhile. */
export function withBoard<Written extends Lesson>(lesson: Written, changes: readonly BoardChange[]): Written {
  const byCard = new Map<string, BoardChange[]>()
  for (const change of changes) {
    if (isMadeToStay(change)) continue
    const own = byCard.get(change.cardId)
    if (own) own.push(change)
    else byCard.set(change.cardId, [change])
  }
  const show = (card: Card): Card => {
    const own = byCard.get(card.id)
    const tracks = card.tracks?.some(({ id }) => byCard.has(id)) ? card.tracks.map(show) : card.tracks
    if (!own) return tracks === card.tracks ? card : { ...card, tracks }
    const known = new Map(own.map((change) => [change.id, change]))
    const written = new Set(card.components.map(({ id }) => id))
    const components = card.components.flatMap((component) => {
      const { was, became } = known.get(component.id) ?? { became: component }
      return became ? (was ? changedAlike(component, was, became) : became) : []
    })
    const added = own.flatMap(({ id, was, became }) => (became && !was && !written.has(id) ? became : []))
    return { ...card, ...(tracks && { tracks }), components: [...components, ...added] }
  }
  return byCard.size > 0 ? { ...lesson, cards: lesson.cards.map(show) } : lesson
}

/** What there is to remember of a board's change: each component that it has touched, beside how that is written. */
export function noteChanges(before: Lesson, after: Lesson, written: Lesson): BoardChange[] {
  const twins = new Map(getAllCards(before).map((card) => [card.id, card.components]))
  return getAllCards(after).flatMap(({ id: cardId, components }) => {
    const old = twins.get(cardId) ?? []
    if (old === components) return []
    const [had, has] = [new Map(old.map((one) => [one.id, one])), new Map(components.map((one) => [one.id, one]))]
    const touched = [...new Set([...had.keys(), ...has.keys()])].filter((id) => had.get(id) !== has.get(id))
    return touched.map((id) => ({ id, cardId, was: findComponentById(written, id), became: has.get(id) }))
  })
}

/** The component as it is written now, with what the board has changed of it. */
function changedAlike(written: Component, was: Component, became: Component): Component {
  const change = <Fields extends object>(record: Fields, from: Fields, to: Fields) =>
    applyChanges(record, diffProperties(from, to))
  return {
    ...written,
    ...(became.ordinal !== was.ordinal && { ordinal: became.ordinal }),
    styles: change(written.styles, was.styles, became.styles),
    blob: change(written.blob, was.blob, became.blob),
  }
}
