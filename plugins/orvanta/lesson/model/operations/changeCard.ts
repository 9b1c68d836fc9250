import type { Component } from '../Component.ts'
import { findCardIndex, getAllCards } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'

/** Gives the lesson a new list of cards in which this one is changed. The cards that it held stay as they were. */
export function changeCard(lesson: Lesson, cardId: string | undefined, change: (card: Card) => Card): Card | undefined {
  const index = findCardIndex(lesson, cardId)
  const holder = lesson.cards[index]
  const card = holder?.id === cardId ? holder : holder?.tracks?.find(({ id }) => id === cardId)
  if (!holder || !card) return undefined
  const changed = change(card)
  if (changed === card) return card
  const top = card === holder ? changed : { ...holder, tracks: replaced(holder.tracks ?? [], card, changed) }
  lesson.cards = replaced(lesson.cards, holder, top)
  return changed
}

/** Changes each component by its own entries, which come in their order. */
export function changeComponents<Entry extends { id: string }>(
  lesson: Lesson,
  entries: readonly Entry[],
  change: (component: Component, own: readonly Entry[]) => Component,
): void {
  const changes = groupById(entries)
  for (const { id, components } of getAllCards(lesson)) {
    if (!components.some((one) => changes.has(one.id))) continue
    const changed = mapKeeping(components, (one) => {
      const own = changes.get(one.id)
      return own ? change(one, own) : one
    })
    changeCard(lesson, id, (card) => withField(card, 'components', changed))
  }
}

/** The entries of each card or component, in their order. */
export function groupById<Entry extends { id: string }>(entries: readonly Entry[]): Map<string, Entry[]> {
  const groups = new Map<string, Entry[]>()
  for (const entry of entries) {
    const known = groups.get(entry.id)
    if (known) known.push(entry)
    else groups.set(entry.id, [entry])
  }
  return groups
}

/** The record itself when the field has that value already. */
export function withField<Record, Field extends keyof Record>(
  record: Record,
  field: Field,
  value: Record[Field],
): Record {
  return record[field] === value ? record : { ...record, [field]: value }
}

/** The list itself when no element has changed. */
export function mapKeeping<Item>(list: Item[], change: (item: Item) => Item): Item[] {
  const changed = list.map(change)
  return changed.every((item, index) => item === list[index]) ? list : changed
}

export function inserted<Item>(list: readonly Item[], index: number, item: Item): Item[] {
  return [...list.slice(0, index), item, ...list.slice(index)]
}

function replaced<Item>(list: readonly Item[], old: Item, item: Item): Item[] {
  const copy = [...list]
  copy[list.indexOf(old)] = item
  return copy
}
