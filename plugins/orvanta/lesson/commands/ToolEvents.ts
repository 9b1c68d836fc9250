/*
 * Sends the edits of the lesson tools to the receiver that a tool passes in. The stores supply the
 * active card and the selection, so an edit concerns the card that is active at the time of the
 * call unless another is named.
 */
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditData } from '../editing/EditEvent.ts'
import type { Component, NewComponent } from '../model/Component.ts'
import { changeEvents } from './changeEvents.ts'
import { LessonActiveCardStore, LessonEditStore, LessonToolStore } from './lessonToolStores.ts'
import { type EditHandler, sendEdit } from './sendEdit.ts'

/** The edits of the lesson tools, for the active card. `emit` is the tool's receiver of component events. */
export const ToolEvents = {
  getCardId: (): string | undefined => LessonActiveCardStore.card?.id,

  setToolSelector: (): void => LessonToolStore.setToolName('Selector'),

  clearSelection(emit: EditHandler): void {
    // The list is copied, so the event keeps its components when the store's selection changes
    // later.
    send(emit, COMPONENT_EVENT.CLEAR_SELECTION, { component: [...LessonEditStore.currentComponents] })
  },

  /** What comes late names the card that it was made for. */
  createComponent(emit: EditHandler, component: NewComponent, cardId = LessonActiveCardStore.card?.id): void {
    create(emit, COMPONENT_EVENT.CREATE, { cardId, component: focusedOnlyInSight(component, cardId) })
  },

  createComponents(emit: EditHandler, components: NewComponent[], cardId = LessonActiveCardStore.card?.id): void {
    create(emit, COMPONENT_EVENT.BATCH_CREATE, {
      cardId,
      components: components.map((one) => focusedOnlyInSight(one, cardId)),
    })
  },

  updateComponents(emit: EditHandler, before: Component[], after: Component[]): void {
    for (const { type, data } of changeEvents(ToolEvents.getCardId(), before, after)) send(emit, type, data)
  },
}

function create(emit: EditHandler, type: string, data: EditData): void {
  // Tool and selection are reset before the new component is sent, and only for the active card; a
  // late result for another card leaves the user's present work alone.
  if (data.cardId === ToolEvents.getCardId()) {
    ToolEvents.setToolSelector()
    ToolEvents.clearSelection(emit)
  }
  send(emit, type, data)
}

function focusedOnlyInSight(component: NewComponent, cardId: string | undefined): NewComponent {
  // Off the active card, a new component must not take the focus.
  return cardId === ToolEvents.getCardId() ? component : { ...component, _focusOnCreate: false }
}

function send(emit: EditHandler, type: string, data: EditData): void {
  // data comes last, so a cardId in it replaces the active card's.
  void sendEdit(emit, { src: ToolEvents, type, data: { cardId: ToolEvents.getCardId(), ...data } })
}
