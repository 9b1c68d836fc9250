import { findCardById, findCardOfComponent, getAllCards } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'
import { asTopCard } from '../operations/placeCards.ts'
import { openCard, storeCard, storeComponent } from '../storedForm.ts'
import { applyLessonMessage } from './applyLessonMessage.ts'
import { findRefusal } from './findRefusal.ts'
import type { LessonMessage } from './LessonMessage.ts'
import { writtenOn } from './writtenOn.ts'

/** What a change has removed, as the messages that bring it back. */
export function listRemoved(before: Lesson, after: Lesson): LessonMessage[] {
  if (before.cards === after.cards) return []
  const cards = new Map(getAllCards(after).map((card) => [card.id, card]))
  const isWithin = (card: Card) => card.teacherCard && !cards.has(card.teacherCard.id)
  return getAllCards(before).flatMap((card, index, all): LessonMessage[] => {
    const now = cards.get(card.id)
    if (now === card || isWithin(card)) return []
    if (!now) {
      const afterId = all.slice(0, index).findLast(({ teacherCard }) => !teacherCard)?.id
      return [{ type: 'cardCreate', data: { id: card.id, card: storeCard(card), afterId } }]
    }
    if (now.components === card.components) return []
    // What has only moved to another card is still there.
    const isThere = new Set(now.components.map(({ id }) => id))
    return card.components.flatMap((component, place): LessonMessage[] => {
      if (isThere.has(component.id) || findCardOfComponent(after, component.id)) return []
      const data = { cardId: card.id, component: storeComponent(component), index: place }
      return [{ type: 'componentCreate', data }]
    })
  })
}

/**
 * The messages that bring these cards and components back, with what they lie on. `find` looks for the one that brings a
 * card or a component, the latest first.
 */
export function bringBack<Found extends { message: LessonMessage }>(
  lesson: Lesson,
  ids: readonly string[],
  find: (id: string) => Found | undefined,
): Found[] {
  const restored: Found[] = []
  let present = lesson

  function restore(id: string): void {
    if (findCardById(present, id) || findCardOfComponent(present, id)) return
    const found = find(id)
    if (!found) return
    // The card that it lies on, or below, may be gone, too.
    for (const holder of writtenOn(found.message)) restore(holder)
    const message = inFreePlace(present, found.message)
    if (findRefusal(present, message)) return
    restored.push({ ...found, message })
    present = applyLessonMessage(present, message)
  }

  for (const id of ids) restore(id)
  return restored
}

/** A card whose place below another one has been given away becomes a card of its own, with all that is on it. */
export function inFreePlace(lesson: Lesson, message: LessonMessage): LessonMessage {
  if (message.type !== 'cardCreate' || !findRefusal(lesson, message)) return message
  const { card } = message.data
  const data = { ...message.data, card: storeCard(asTopCard(openCard(card))), afterId: card.teacherCard?.id }
  return { ...message, data }
}

export function brings({ type, data }: LessonMessage, id: string): boolean {
  if (type === 'componentCreate') return data.component.id === id
  if (type !== 'cardCreate') return false
  const { card } = data
  const cards = [card, ...(card.tracks ?? [])]
  return cards.some((one) => one.id === id || one.components?.some((component) => component.id === id))
}
