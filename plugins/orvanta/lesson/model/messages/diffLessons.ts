import type { Component } from '../Component.ts'
import { isStudentCard } from '../cardKinds.ts'
import { diffProperties } from '../diffProperties.ts'
import { findCardById, getAllCards } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'
import { listCardsChanges } from '../operations/applyAspectRatio.ts'
import { isInk } from '../operations/resizeCard.ts'
import { applyLessonMessage, CARD_STRUCTURE } from './applyLessonMessage.ts'
import type { LessonMessage } from './LessonMessage.ts'
import { isLessonProperty } from './lessonProperties.ts'

/** Of ink in one message, which is still short enough to go out without being packed. */
const MOST_SEGMENTS = 500
/** Of ink that comes with its card. A school refuses a student's message with three times as many, and the card would be lost. */
const MOST_WITH_CARD = 3000

/**
 * The messages that make one lesson into another, but for its ratio and who shares it. They name only what differs, so they
 * can be applied to a lesson that others have changed since: that is how an edit is undone.
 */
export function diffLessons(given: Lesson, to: Lesson): LessonMessage[] {
  const messages = diffWhole(given, to)
  const from = messages.reduce(applyLessonMessage, given)
  if (from.cards !== to.cards) {
    const twins = byId(getAllCards(from))
    const cards = getAllCards(to)
    const isMoved = (card: Card, index: number) => card.id !== present[index]?.id || isRehomed(present[index], card)
    const present = [...twins.values()]
    if (present.length !== cards.length || cards.some(isMoved)) messages.push(...diffPlaces(from, to))
    for (const card of cards) messages.push(...diffCards(twins.get(card.id) ?? asCreated(card), card))
  }
  if (from.coverCard?.id !== to.coverCard?.id) {
    messages.push({ type: 'lessonCoverCardUpdate', data: { id: to.coverCard?.id } })
  }
  return messages
}

/** What concerns the lesson as a whole. A theme changes all cards at once, which leaves little to say of each. */
function diffWhole(from: Lesson, to: Lesson): LessonMessage[] {
  const messages: LessonMessage[] = []
  const fields = Object.keys({ ...from, ...to }).filter((field) => isLessonProperty(field))
  const changed = fields.filter((field) => diffProperties({ field: from[field] }, { field: to[field] }).length > 0)
  if (changed.length > 0) {
    const properties = Object.fromEntries(changed.map((field) => [field, to[field] ?? null]))
    messages.push({ type: 'lessonMetaUpdate', data: { properties } })
  }
  if (from.theme?.id !== to.theme?.id) {
    const data = { themeId: to.theme?.id, theme: to.theme, ...listCardsChanges(from.cards, to.cards) }
    messages.push({ type: 'lessonThemeUpdate', data })
  }
  return messages
}

/** The same for what is on one card. */
export function diffCards(from: Card, to: Card): LessonMessage[] {
  if (from === to) return []
  const { id } = to
  const [old, wanted] = [byId(from.components), byId(to.components)]
  // A component that has become another kind of thing is made anew.
  const stays = (one: Component) =>
    old.has(one.id) && wanted.has(one.id) && isSameKind(old.get(one.id)!, wanted.get(one.id)!)
  const own = (card: Card) => [{ ...card, tracks: [], components: card.components.filter(stays) }]
  const { cardChanges, componentStyleChanges, componentBlobChanges } = listCardsChanges(own(from), own(to))
  const properties = diffProperties(propertiesOf(from), propertiesOf(to))
  const removed = from.components.filter((one) => !stays(one)).map((one) => one.id)
  const order = to.components
    .filter((one) => stays(one) && old.get(one.id)?.ordinal !== one.ordinal)
    .map(({ id, ordinal }) => ({ id, ordinal }))

  const messages: LessonMessage[] = cardChanges.map((data) => ({ type: 'cardStylesUpdate', data }))
  const add = (list: unknown[], message: LessonMessage) => list.length > 0 && messages.push(message)
  add(properties, { type: 'cardUpdate', data: { id, properties } })
  add(removed, { type: 'componentBatchRemove', data: { components: removed } })
  messages.push(...listCreations(to, (one) => !stays(one)))
  add(componentStyleChanges, { type: 'componentBatchStylesUpdate', data: { componentStyles: componentStyleChanges } })
  add(componentBlobChanges, { type: 'componentBatchUpdate', data: { components: componentBlobChanges } })
  add(order, { type: 'cardComponentsSort', data: { id, order } })
  return messages
}

/** A card that was cleared may have had a thousand strokes, and each message costs everybody time. */
function listCreations({ id: cardId, components }: Card, isNew: (one: Component) => boolean): LessonMessage[] {
  const messages: LessonMessage[] = []
  let strokes: Component[] = []
  let room = 0
  for (const [index, component] of components.entries()) {
    const isStroke = isNew(component) && isInk(component)
    room = isStroke ? room - countSegments(component) : 0
    if (room > 0) strokes.push(component)
    else if (isStroke) {
      strokes = [component]
      room = MOST_SEGMENTS - countSegments(component)
      messages.push({ type: 'cardAddAnnotations', data: { cardId, components: strokes, index } })
    } else if (isNew(component)) messages.push({ type: 'componentCreate', data: { cardId, component, index } })
  }
  return messages
}

/** A new card as its own message brings it. If it is full of writing, that follows. */
function asCreated(card: Card): Card {
  const segments = card.components.filter(isInk).reduce((sum, stroke) => sum + countSegments(stroke), 0)
  if (segments <= MOST_WITH_CARD) return card
  return { ...card, components: card.components.filter((one) => !isInk(one)) }
}

const countSegments = ({ blob }: Component) =>
  (blob.__groups ?? []).reduce((sum, { points = [] }) => sum + points.length, 0)

/** Cards are taken from their teacher cards before others get the places, and removed only when nothing hangs on them. */
function diffPlaces(from: Lesson, to: Lesson): LessonMessage[] {
  const messages: LessonMessage[] = []
  let lesson = from
  const add = (message: LessonMessage) => {
    messages.push(message)
    lesson = applyLessonMessage(lesson, message)
  }
  const [twins, wanted] = [byId(getAllCards(from)), byId(getAllCards(to))]
  const gone = [...twins.values()].filter(({ id }) => !wanted.has(id))

  for (const { id, teacherCard } of gone) {
    if (teacherCard && wanted.has(teacherCard.id)) add({ type: 'cardRemove', data: { id } })
  }
  to.cards.forEach((card, index) => {
    const twin = twins.get(card.id)
    const afterId = to.cards[index - 1]?.id
    if (!twin) {
      const tracks = card.tracks?.filter(({ id }) => !twins.has(id)).map(asCreated)
      add({
        type: 'cardCreate',
        data: { id: card.id, card: { ...asCreated(card), ...(tracks && { tracks }) }, afterId },
      })
    } else if (isStudentCard(twin) && afterId) {
      add({ type: 'swapStudentToTeacher', data: { cardId: card.id, from: twin.teacherCard?.id, to: afterId } })
    }
  })
  for (const teacher of to.cards) {
    for (const card of teacher.tracks ?? []) {
      const present = findCardById(lesson, card.id)
      const move = { cardId: card.id, to: teacher.id }
      if (!present) add({ type: 'cardCreate', data: { id: card.id, card: asCreated(card) } })
      else if (!isStudentCard(present)) add({ type: 'swapTeacherToStudent', data: move })
      else if (isRehomed(present, card))
        add({ type: 'studentCardMove', data: { ...move, from: present.teacherCard?.id } })
    }
  }

  const staying = lesson.cards.filter(({ id }) => wanted.has(id))
  const order = to.cards.flatMap(({ id }, ordinal) => (staying[ordinal]?.id === id ? [] : [{ id, ordinal }]))
  const leaving = gone.filter((card) => !isStudentCard(card))
  for (const { id } of leaving) add({ type: 'cardRemove', data: { id } })
  if (order.length > 0) add({ type: 'lessonCardsSort', data: { order } })
  return messages
}

function isRehomed(from: Card | undefined, to: Card): boolean {
  return from?.teacherCard?.id !== to.teacherCard?.id
}

function isSameKind(a: Component, b: Component): boolean {
  return a === b || (a.type === b.type && diffProperties(a.resource, b.resource).length === 0)
}

/** What a card says of itself, apart from its place, its looks and what is on it. */
export function propertiesOf(card: Card): Partial<Card> {
  return Object.fromEntries(Object.entries(card).filter(([field]) => !CARD_STRUCTURE.has(field)))
}

function byId<Item extends { id: string }>(items: readonly Item[]): Map<string, Item> {
  return new Map(items.map((item) => [item.id, item]))
}
