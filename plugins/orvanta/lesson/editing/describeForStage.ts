/*
 * Translates one lesson message into the notes that the cards on the stage receive, chosen by the
 * message's type. Notes on cards, and on what is created, take their ids straight from the
 * message. Notes on components that exist already go through `about`, which looks up the card in
 * the lesson `before` the change. Only for a theme or an aspect ratio are both lessons compared,
 * and each difference becomes a note.
 */
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { findCardOfComponent } from '../model/findCardById.ts'
import type { Lesson } from '../model/Lesson.ts'
import type { LessonMessage } from '../model/messages/LessonMessage.ts'
import { removedByMessage, rewrittenBy } from '../model/messages/namedByMessage.ts'
import { listCardsChanges } from '../model/operations/applyAspectRatio.ts'
import type { CardUpdateMessage } from './EditEvent.ts'

/** The notes that a message leaves for the cards on the stage. */
export function describeForStage(before: Lesson, after: Lesson, message: LessonMessage): CardUpdateMessage[] {
  const { type, data } = message
  // Looks in `before`, since a component that the message removes can no longer be found in
  // `after`. Without an id, or without a card that holds it, the list is empty, so callers can
  // spread or flatten the result.
  const about = (type: string, id: string | undefined, details: object = {}): CardUpdateMessage[] => {
    const cardId = findCardOfComponent(before, id)?.id
    return id && cardId ? [{ type, cardId, componentId: id, component: { id }, ...details }] : []
  }

  switch (type) {
    case 'componentCreate':
      return [{ type: COMPONENT_EVENT.CREATE, cardId: data.cardId, component: data.component }]
    case 'componentGroupCreate':
      // A group that comes without its component is named by its bare id.
      return [{ type: COMPONENT_EVENT.GROUP, cardId: data.cardId, component: data.component ?? { id: data.id } }]
    case 'componentBatchCreate':
      return [{ type: COMPONENT_EVENT.BATCH_CREATE, ...data }]
    case 'componentRemove':
      return about(COMPONENT_EVENT.REMOVE, data.id)
    case 'componentGroupRemove':
      return about(COMPONENT_EVENT.UNGROUP, data.id)
    case 'componentBatchRemove': {
      // One note covers the whole batch and goes to the card of the last id: for ['a', 'b'] that
      // is the card of 'b'. An empty batch gives no note.
      const components = removedByMessage(message)
      return about(COMPONENT_EVENT.BATCH_REMOVE, components.at(-1), { components })
    }
    case 'componentStylesUpdate':
      return about(COMPONENT_EVENT.STYLES_UPDATE, data.id, { styles: data.styles })
    case 'componentUpdate':
    case 'componentBatchUpdate':
      return rewrittenBy(message).flatMap(({ id, blob }) => about(COMPONENT_EVENT.UPDATE, id, { blob }))
    case 'componentBatchStylesUpdate':
      // Here the first entry decides on the card, and again an empty batch gives none.
      return about(COMPONENT_EVENT.BATCH_STYLES_UPDATE, data.componentStyles[0]?.id, {
        components: data.componentStyles,
      })
    case 'cardClearAnnotations':
      return [{ type: CARD_EVENT.ANNOTATIONS_CLEARED, ...data }]
    case 'cardAddAnnotations':
      return [{ type: CARD_EVENT.ANNOTATIONS_ADDED, ...data }]
    case 'cardComponentsSort':
      return [{ type: CARD_EVENT.REORDER_COMPONENTS, cardId: data.id, order: data.order }]
    case 'cardStylesUpdate':
      return [{ type: CARD_EVENT.STYLES_UPDATE, cardId: data.id, styles: data.styles }]
    case 'lessonThemeUpdate':
    case 'lessonAspectRatioUpdate': {
      const { cardChanges, componentStyleChanges, componentBlobChanges } = listCardsChanges(before.cards, after.cards)
      return [
        ...cardChanges.map(({ id, styles }) => ({ type: CARD_EVENT.STYLES_UPDATE, cardId: id, styles })),
        ...componentStyleChanges.flatMap(({ id, styles }) => about(COMPONENT_EVENT.STYLES_UPDATE, id, { styles })),
        ...componentBlobChanges.flatMap(({ id, blob }) => about(COMPONENT_EVENT.UPDATE, id, { blob })),
      ]
    }
    default:
      return []
  }
}
