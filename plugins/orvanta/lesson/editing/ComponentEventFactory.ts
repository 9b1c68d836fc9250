/*
 * Turns a selection of components into the message that tells the stage which card it concerns.
 */
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { findCardOfComponent } from '../model/findCardById.ts'
import type { Lesson } from '../model/Lesson.ts'
import type { CardUpdateMessage } from './EditEvent.ts'

export interface ComponentSelection {
  components: readonly string[]
  selected: boolean
  cardId?: string
  src?: unknown
}

export const ComponentEventFactory = {
  componentSelect(lesson: Lesson, { components, src, cardId, selected }: ComponentSelection): CardUpdateMessage {
    // The first component stands for all of them; if no card is found for it, `cardId` is
    // undefined.
    const holder = cardId ?? findCardOfComponent(lesson, components[0])?.id
    return { type: COMPONENT_EVENT.SELECT, cardId: holder, src, components, selected }
  },
}
