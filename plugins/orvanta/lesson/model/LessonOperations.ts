// Kept for its names: nothing in the product uses this file.

import { parseTheme } from '../themes/parseTheme.ts'
import { themeLesson } from '../themes/themeLesson.ts'
import type { Component, NewComponent } from './Component.ts'
import { getAspectRatioSize } from './cardSizes.ts'
import { convertToolItemIntoComponent } from './convertToolItemIntoComponent.ts'
import { createPollCard, createSegmentCard, createStudentCard, createTeacherCard } from './createCards.ts'
import { decodeCard } from './decodeCard.ts'
import { addLBADecoration, decorateLesson } from './decorateLesson.ts'
import { findCardById, findCardOfComponent, getAllCards } from './findCardById.ts'
import type { Card, Lesson, LessonTheme, NewCard } from './Lesson.ts'
import { ASPECT_RATIO, listCardsChanges, setAspectRatio } from './operations/applyAspectRatio.ts'
import { changeCard } from './operations/changeCard.ts'
import * as components from './operations/changeComponents.ts'
import { addCard, removeCard, updateCardOrdinal } from './operations/placeCards.ts'
import { openComponent, storeCard, storeComponent } from './storedForm.ts'

/**
 * The operations on a lesson that no controller edits. They change the record that they are given, but none of the
 * cards and components in it, which are replaced by copies.
 */
export const LessonOperations = {
  ...components,
  ASPECT_RATIO,
  createPollCard,
  createTeacherCard,
  createStudentCard,
  createSegmentCard,
  convertToolItemIntoComponent,
  updateCardOrdinal,
  removeCard,
  decorateLesson,
  getAllCards,
  _addLBADecoration: addLBADecoration,
  _getAspectRatioSize: getAspectRatioSize,
  _addCard: (lesson: Lesson, card: NewCard) => addCardToLesson(card, lesson),
  addCardToLesson,
  addComponentsToCardByCardId,

  // A plain lesson comes back itself, not as a copy.
  toJSON: (lesson: Lesson): Lesson => (typeof lesson.toJSON === 'function' ? lesson.toJSON() : lesson),
  getCardFromLessonById: (cardId: string, lesson: Lesson) => findCardById(lesson, cardId),
  getCardIdFromLessonByComponentId: (componentId: string, lesson: Lesson) =>
    findCardOfComponent(lesson, componentId)?.id,
  getSaveableCard: async (card: NewCard) => storeCard(card),
  getSaveableComponent: async (component: NewComponent) => storeComponent(component),

  // One component in gives one out, so the first entry is there.
  async addComponentToCardByCardId(component: NewComponent, cardId: string, lesson: Lesson): Promise<Component> {
    return (await addComponentsToCardByCardId([component], cardId, lesson))[0]!
  },

  // Writes to the given card itself, but gives it a new array, so a list shared with another card
  // doesn't grow.
  async addComponentToCard(component: NewComponent, card: NewCard): Promise<void> {
    card.components = [...(card.components ?? []), openComponent(component)]
  },

  // The current card is ignored: `copy` takes its place whole, found by its id.
  resetCard(copy: Card, lesson: Lesson): void {
    changeCard(lesson, copy.id, () => copy)
  },

  setLessonShareState(lesson: Lesson, { openCollaboration }: { openCollaboration: boolean }): void {
    lesson.openCollaboration = openCollaboration
  },

  applyAspectRatio: (lesson: Lesson, ratio: string) => changeRatio(lesson, ratio, getAspectRatioSize(ratio, lesson)),

  /** Takes no notice of a size that the lesson has of its own. */
  _setLessonAspectRatio(lesson: Lesson, ratio: string) {
    // Both kinds of component change go into one list, styles first, so a component with both may
    // stand in it twice.
    const { componentStyleChanges, componentBlobChanges, ...changes } = changeRatio(
      lesson,
      ratio,
      getAspectRatioSize(ratio),
    )
    return { ...changes, componentChanges: [...componentStyleChanges, ...componentBlobChanges] }
  },

  applyTheme(lesson: Lesson, theme: LessonTheme) {
    const themed = themeLesson(lesson, parseTheme(theme))
    // Must come before the assignment below: afterwards the lesson holds the themed cards, and a
    // comparison would find no difference.
    const { cardChanges, componentStyleChanges: componentChanges } = listCardsChanges(lesson.cards, themed.cards)
    Object.assign(lesson, themed)
    return { cardChanges, componentChanges }
  },
}

async function addCardToLesson(card: NewCard, lesson: Lesson): Promise<Card> {
  // The lesson is untouched until decoding is done, so a caller has to await the answer before it
  // looks for the card. If decoding fails, nothing is added.
  const opened = await decodeCard(card)
  addCard(lesson, opened)
  // Adding can replace the card by a copy with its new place, so the one now in the lesson is
  // handed out. The opened card is the answer only if the lesson has none with its id.
  return findCardById(lesson, opened.id) ?? opened
}

async function addComponentsToCardByCardId(
  added: NewComponent[],
  cardId: string,
  lesson: Lesson,
): Promise<Component[]> {
  // All are opened before the first is added, so one that can't be opened leaves the lesson as it
  // was.
  const opened = added.map(openComponent)
  for (const component of opened) components.addComponent(lesson, cardId, component)
  return opened
}

function changeRatio(lesson: Lesson, ratio: string, size: { width: number; height: number }) {
  // Keeps hold of the old cards for the comparison. This works because resizing puts copies in the
  // lesson and leaves these as they were.
  const before = lesson.cards
  setAspectRatio(lesson, ratio, size)
  const { cardChanges, componentStyleChanges, componentBlobChanges } = listCardsChanges(before, lesson.cards)
  // Each change names its lesson, so it can be sent on by itself; a `lessonId` already in the
  // change would win.
  const ofLesson = <Change>(changes: Change[]) => changes.map((change) => ({ lessonId: lesson.id, ...change }))
  return {
    lessonChanges: { styles: { [ASPECT_RATIO]: ratio } },
    cardChanges: ofLesson(cardChanges),
    componentStyleChanges: ofLesson(componentStyleChanges),
    componentBlobChanges: ofLesson(componentBlobChanges),
  }
}
