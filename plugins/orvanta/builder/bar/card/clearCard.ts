/*
 * Turns a request to clear a card into at most one edit event for the handlers in `src`; the card
 * passed in is left as it is. The kind picks the route: ink goes to the card handler, while
 * actions and whole components go to the component handler as a batch.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { type EditHandlers, sendEdit } from '#lesson/commands/sendEdit.ts'
import type { Component } from '#lesson/model/Component.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { clearedOnOpenPages, OpenPages } from '#lesson/stage/ink/openPages.ts'

export const CLEAR_TYPES = Object.freeze({
  SHAPE: 'shape',
  SCRIBBLE: 'scribble',
  TEXT: 'text',
  ACTION: 'actions',
  ALL: 'all',
})

export type ClearType = (typeof CLEAR_TYPES)[keyof typeof CLEAR_TYPES]

/**
 * Clearing scribbles takes highlights and paths along, as these three types count as ink.
 */
const INK: string[] = [COMPONENT_TYPE.SCRIBBLE, COMPONENT_TYPE.HIGHLIGHT, COMPONENT_TYPE.PATH]

/** Empties a card of one kind of component. Instruments stay, and so does an anchor when actions go. */
export function clearCard({ id: cardId, components }: Card, kind: ClearType, src: EditHandlers): void {
  const send = (handler: keyof EditHandlers, type: string, data: object) =>
    void sendEdit(src[handler], { src, type, data: { cardId, ...data } })

  if (kind === CLEAR_TYPES.SCRIBBLE) {
    const seen = clearedOnOpenPages(components, OpenPages.ofCards.get(cardId))
    const annotations = seen.filter(({ type }) => INK.includes(type))
    // Without ink no event is sent, whereas the other two branches send their batch even when it
    // is empty.
    if (annotations.length > 0) send('onCardEvent', CARD_EVENT.ANNOTATIONS_CLEARED, { annotations })
  } else if (kind === CLEAR_TYPES.ACTION) {
    send('onComponentEvent', COMPONENT_EVENT.BATCH_UPDATE, { components: components.flatMap(withoutActions) })
  } else {
    // Apart from `ALL`, the kind is compared with the component's type itself, so 'shape' and
    // 'text' must stay equal to those type names.
    const goes = ({ type }: Component) => (kind === CLEAR_TYPES.ALL ? type !== COMPONENT_TYPE.TOOL : type === kind)
    send('onComponentEvent', COMPONENT_EVENT.BATCH_REMOVE, { components: components.filter(goes) })
  }
}

function withoutActions(component: Component) {
  const old = component.blob.actions
  const value = { restrictors: { anchor: Boolean(old?.restrictors?.anchor) }, builder: {} }
  // An empty list for a component without actions lets `flatMap` leave it out of the batch.
  return old ? [{ component, changes: { blob: [{ property: 'actions', value, old }] } }] : []
}
