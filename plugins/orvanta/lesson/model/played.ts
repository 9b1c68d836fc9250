import { findWrittenPiece } from '../commands/findWrittenPiece.ts'
import { applyChanges } from './applyChanges.ts'
import type { Component } from './Component.ts'
import { isPollCard } from './cardKinds.ts'
import { diffProperties } from './diffProperties.ts'
import { findCardById, findCardOfComponent, findComponentById, getAllCards } from './findCardById.ts'
import type { Card, Lesson } from './Lesson.ts'
import type { LessonMessage } from './messages/LessonMessage.ts'
import { takeBack } from './messages/takeBack.ts'
import { inserted } from './operations/changeCard.ts'

/** A component that has been played with, before a class or in the preview. */
export interface PlayedComponent {
  id: string
  cardId: string
  /** Its place on the card. */
  index: number
  /** As the lesson has it; none for what playing has added. */
  was?: Component
  /** As playing has left it; none for what it has removed. With neither, it was made meanwhile, and isn't played with. */
  became?: Component
}

const byId = <Item extends { id: string }>(list: readonly Item[]) => new Map(list.map((one) => [one.id, one]))

/**
 * What there is to remember of a change for when the playing ends. `find` tells what is remembered of a component. The
 * answers to a poll are moved about to be kept so.
 */
export function notePlayed(
  before: Lesson,
  after: Lesson,
  isPlayed: boolean,
  find: (id: string) => PlayedComponent | undefined,
): PlayedComponent[] {
  const twins = new Map(getAllCards(before).map((card) => [card.id, card]))
  return getAllCards(after).flatMap((card) => {
    const old = twins.get(card.id)?.components ?? []
    if (old === card.components || isPollCard(card)) return []
    const [had, has] = [byId(old), byId(card.components)]
    const places = new Map(old.map(({ id }, index) => [id, index]))
    return [...new Set([...had.keys(), ...has.keys()])].flatMap((id) => {
      const [was, became] = [had.get(id), has.get(id)]
      const place = { id, cardId: card.id, index: places.get(id) ?? -1 }
      if (was === became) return []
      if (!isPlayed) return was ? [] : [place]
      const known = find(id)
      if (!known) return [{ ...place, was, became }]
      return known.was || known.became ? [{ ...known, was: withEdits(known, was), became }] : []
    })
  })
}

/** The same of what was only played with until somebody has written in it: it stays as it is. */
export function noteWrittenPieces(
  lesson: Lesson,
  ids: readonly string[],
  find: (id: string) => PlayedComponent | undefined,
): PlayedComponent[] {
  return ids.flatMap((id) => {
    const card = findCardOfComponent(lesson, id)
    const { piece, stack } = findWrittenPiece(card?.components ?? [], id, find)
    const entry = (one: Component) => ({ id: one.id, cardId: card!.id, index: -1 })
    return [...piece.map(entry), ...stack.map((one) => ({ ...entry(one), was: one, became: one }))]
  })
}

/** The messages that end the playing: what has been edited meanwhile stays. */
export function takeBackPlayed(lesson: Lesson, noted: readonly PlayedComponent[]): LessonMessage[] {
  // Of a day's ink most was made meanwhile.
  const played = noted.filter(({ was, became }) => was || became)
  const known = byId(played)
  const isEdited = (id: string) => {
    const { was, became } = known.get(id) ?? {}
    return Boolean(was) || diffProperties(became?.blob, findComponentById(lesson, id)?.blob).length > 0
  }
  return [...new Set(played.map(({ cardId }) => cardId))].flatMap((cardId) => {
    const card = findCardById(lesson, cardId)
    if (!card) return []
    const entries = played.filter((one) => one.cardId === cardId)
    const only = (version: 'was' | 'became') => ({ ...lesson, cards: [withVersions(card, entries, version)] })
    return takeBack(lesson, { before: only('was'), after: only('became') }, isEdited).messages
  })
}

/** The card with the components as they were, or as they became. What was removed by hand since stays away. */
function withVersions(card: Card, entries: readonly PlayedComponent[], version: 'was' | 'became'): Card {
  const [known, present] = [byId(entries), byId(card.components)]
  const components = card.components.flatMap((component) => {
    const entry = known.get(component.id)
    return entry ? (entry[version] ?? []) : component
  })
  const isGone = ({ id, became }: PlayedComponent) => !became && !present.has(id)
  const removed = version === 'was' ? entries.filter(isGone).sort((a, b) => a.index - b.index) : []
  return {
    ...card,
    tracks: undefined,
    components: removed.reduce((list, { index, was }) => (was ? inserted(list, index, was) : list), components),
  }
}

/** The component as the lesson has it, with what was edited since it was last played with. */
function withEdits({ was, became }: PlayedComponent, now: Component | undefined): Component | undefined {
  if (!was || !became || !now) return was
  const edit = <Fields extends object>(record: Fields, from: Fields, to: Fields) =>
    applyChanges(record, diffProperties(from, to))
  return {
    ...was,
    ordinal: now.ordinal === became.ordinal ? was.ordinal : now.ordinal,
    styles: edit(was.styles, became.styles, now.styles),
    blob: edit(was.blob, became.blob, now.blob),
  }
}
