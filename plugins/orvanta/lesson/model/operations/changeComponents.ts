/*
 * Adds, removes and changes the components on the cards of a lesson. The functions that take a
 * lesson put a new card list into it through `changeCard`, so whoever holds the former cards still
 * has them as they were. Where a change hands back the very same card, the lesson keeps its list.
 * The anchoring pair takes a card instead and returns a copy, which the caller has to put into the
 * lesson.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { ANCHORS, getRestrictors, getRuntime } from '../actions/runtime.ts'
import { applyChanges, type Changes, listChanges } from '../applyChanges.ts'
import type { Component, ComponentStyles } from '../Component.ts'
import { findCardOfComponent, getAllCards } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'
import { withoutMalformed } from '../malformed.ts'
import { changeCard, changeComponents, inserted, mapKeeping, withField } from './changeCard.ts'

/** At the end of the card's list unless told where. A component that is in the lesson already changes nothing. */
export function addComponent(lesson: Lesson, cardId: string, component: Component, index = Infinity): void {
  if (findCardOfComponent(lesson, component.id)) return
  changeCard(lesson, cardId, (card) => ({ ...card, components: inserted(card.components, index, component) }))
}

/** The same for many, in one go: one by one, each would copy the card's whole list. */
export function addComponents(
  lesson: Lesson,
  cardId: string,
  components: readonly Component[],
  index = Infinity,
): void {
  const ids = new Set<string>()
  // `add` answers with the set, which is truthy, so the same step notes the id: of a, b, a only
  // the first a and b are added.
  const added = components.filter(({ id }) => !findCardOfComponent(lesson, id) && !ids.has(id) && ids.add(id))
  if (added.length === 0) return
  changeCard(lesson, cardId, (card) => {
    // The index counts in the list as it was: a and b put at 1 into x, y give x, a, b, y. Infinity
    // leaves `above` empty.
    const [below, above] = [card.components.slice(0, index), card.components.slice(index)]
    return { ...card, components: [...below, ...added, ...above] }
  })
}

/** Answers with the card that held it. */
export function removeComponentFromCard(componentId: string, lesson: Lesson, cardId?: string): Card | undefined {
  const holder = findCardOfComponent(lesson, componentId)
  if (cardId && holder?.id !== cardId) return undefined
  // The card returned is the new copy, already without the component.
  return changeCard(lesson, holder?.id, (card) => ({
    ...card,
    components: card.components.filter(({ id }) => id !== componentId),
  }))
}

export function removeComponents(lesson: Lesson, componentIds: readonly string[], cardId?: string): void {
  const gone = new Set(componentIds)
  for (const { id } of getAllCards(lesson)) {
    if (cardId && id !== cardId) continue
    // Works on the card as it is found by id now, since changing a student card has replaced its
    // holder by a copy.
    changeCard(lesson, id, (card) => {
      const components = card.components.filter((one) => !gone.has(one.id))
      return components.length === card.components.length ? card : { ...card, components }
    })
  }
}

export function applyBlobChangesToComponent(componentId: string, changes: Changes, lesson: Lesson): void {
  applyBlobChanges(lesson, [{ id: componentId, blob: changes }])
}

export function applyBlobChanges(lesson: Lesson, entries: readonly { id: string; blob: Changes }[]): void {
  changeComponents(lesson, entries, (one, own) => {
    // Several entries for one component become one list in their order, so the blob is changed in
    // one go.
    const changes = own.flatMap((entry) => listChanges(entry.blob))
    const blob = applyChanges(one.blob, changes)
    // Runs on the whole blob after the changes, not just on what they bring.
    return withField(one, 'blob', withoutMalformed(blob))
  })
}

export function applyStyleChangesToComponent(componentId: string, changes: Changes, lesson: Lesson): void {
  applyStyleChanges(lesson, [{ id: componentId, styles: changes }])
}

export function applyStyleChanges(lesson: Lesson, entries: readonly { id: string; styles: Changes }[]): void {
  changeComponents(lesson, entries, (one, own) => {
    const changes = own.flatMap((entry) => listChanges(entry.styles))
    return withField(one, 'styles', applyChanges(one.styles, changes))
  })
}

export function sortComponents(
  lesson: Lesson,
  cardId: string,
  order: readonly { id: string; ordinal?: number }[],
): void {
  const ordinals = new Map(order.map(({ id, ordinal }) => [id, ordinal]))
  // Only the field `ordinal` is set; the places in the list stay as they are.
  const sort = (one: Component) => (ordinals.has(one.id) ? applyChanges(one, { ordinal: ordinals.get(one.id) }) : one)
  changeCard(lesson, cardId, (card) => withField(card, 'components', mapKeeping(card.components, sort)))
}

export function getGroupComponent(id: string, members: readonly string[], styles: ComponentStyles = {}): Component {
  return { id, type: COMPONENT_TYPE.GROUP, styles, blob: { components: [...members] } }
}

export const anchorAll = (card: Card): Card => withAnchors(card, true)
export const unanchorAll = (card: Card): Card => withAnchors(card, false)

function withAnchors(card: Card, anchor: boolean): Card {
  const components = card.components.map((component) => {
    const runtime = getRuntime(component)
    const present = getRestrictors(runtime)
    // `anchor` is set in any case, the other names only where the component has them already, even
    // if as false.
    const anchors = ANCHORS.filter((name) => name === 'anchor' || name in present).map((name) => [name, anchor])
    const actions = { ...runtime, restrictors: { ...present, ...Object.fromEntries(anchors) } }
    return { ...component, blob: { ...component.blob, actions } }
  })
  return { ...card, components }
}
