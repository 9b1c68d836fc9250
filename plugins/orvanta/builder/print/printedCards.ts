import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '#lesson/model/Component.ts'
import { isHandedOut } from '#lesson/model/cardKinds.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { playOperations, seenComponents } from '#lesson/stage/card/playOperations.ts'

/** The class by which a print frame knows that the page is there. */
export const PRINTED_LESSON = 'ov-printed-lesson'

/** The one card that is named, or all that students read afterwards, each followed by its student card. */
export function printedCards(lesson: Lesson, cardId?: string): Card[] {
  if (cardId) return [findCardById(lesson, cardId) ?? []].flat()
  return lesson.cards.filter(isHandedOut).flatMap((card) => [card, ...(card.tracks ?? [])])
}

/**
 * Paper plays nothing: a video has its picture, a sound's bar would only cover what it lies on, nobody pulls a cover aside, and
 * what a button brings out may be the answer.
 */
export function printedComponents({ components }: Card): Component[] {
  const seen = seenComponents(components, CARD_VIEW_MODE.STATIC, playOperations(components, CARD_VIEW_MODE.PRESENTER))
  return seen.filter(({ type }) => type !== COMPONENT_TYPE.AUDIO && type !== COMPONENT_TYPE.REVEALER)
}

/** Nobody scrolls on paper: of a card that gathers several polls, each has a sheet of its own. */
export function sheetsOf(card: Card): Card[] {
  const polls = card.components.filter(({ type }) => type === COMPONENT_TYPE.POLL)
  if (polls.length < 2) return [card]
  const others = card.components.filter((component) => !polls.includes(component))
  return polls.map((poll) => ({ ...card, components: [poll, ...others] }))
}
