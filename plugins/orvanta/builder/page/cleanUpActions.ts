/*
 * Works out the follow-up edit that keeps the actions on a card consistent after its components
 * were changed. An edit of a listed type leads to its card, whose components are first stripped of
 * names that are gone and then given the copies just made. The codec then rewrites the actions
 * from that result. Components that were altered here but not returned by the codec are added, and
 * everything goes out as one batch update. The lesson passed in must already contain the edit.
 */
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditEvent } from '#lesson/editing/EditEvent.ts'
import { idsOf } from '#lesson/editing/operations/componentOperations.ts'
import { findByTargetId, getRuntime, getTriggerTarget } from '#lesson/model/actions/runtime.ts'
import type { Component, ComponentModels } from '#lesson/model/Component.ts'
import { type ActionChange, ComponentActionsCodec } from '#lesson/model/ComponentActionsCodec.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'

/**
 * For these types, `data.components` names the components that were made.
 */
const COPYING: string[] = [COMPONENT_EVENT.BATCH_CREATE, COMPONENT_EVENT.CREATE_DUPLICATE]
const UPSETTING: string[] = [
  ...COPYING,
  COMPONENT_EVENT.REMOVE,
  COMPONENT_EVENT.BATCH_REMOVE,
  COMPONENT_EVENT.UPDATE,
  COMPONENT_EVENT.BATCH_UPDATE,
  COMPONENT_EVENT.STYLES_UPDATE,
  COMPONENT_EVENT.BATCH_STYLES_UPDATE,
]

/**
 * The update that the actions on a card need after the teacher's own edit of it, if any: they name nothing that has
 * gone, what is dragged springs back to where it lies now, and a copy of it counts with it.
 */
export function cleanUpActions(lesson: Lesson, { type, data, skipHistory }: EditEvent): EditEvent | undefined {
  // Edits marked `skipHistory` get no follow-up, nor do types outside the list or a card that
  // can't be found.
  const card = UPSETTING.includes(type) && !skipHistory ? findCardById(lesson, data?.cardId) : undefined
  if (!card?.components.some(({ blob }) => blob.actions?.trigger ?? blob.actions?.builder?.dragAndDrop))
    return undefined

  // Only ids that are found on the card count as copies.
  const made = COPYING.includes(type) ? idsOf(data?.components) : []
  const copies = card.components.filter(({ id }) => made.includes(id))
  const components = card.components.map((one) => withCopies(withoutLostNames(one, card.components), copies))
  const rewritten = ComponentActionsCodec.update(lesson, { ...card, components })
  // Both helpers return the very same object when they change nothing, so a component that isn't
  // among the card's own was altered. Those that the codec already returned are left out, or they
  // would be in the batch twice.
  const pruned = components
    .filter((one) => !card.components.includes(one) && !rewritten.some(({ componentModel }) => componentModel === one))
    .map((componentModel) => ({
      componentModel,
      changes: [{ property: 'actions', value: componentModel.blob.actions }],
    }))
  const changes = [...rewritten, ...pruned]
  return changes.length > 0 ? toBatchUpdate(card.id, changes) : undefined
}

/**
 * Also used by the card actions panel, so both send their changes in one shape: each list becomes
 * the `blob` part of a component's changes.
 */
export function toBatchUpdate(cardId: string, changes: ActionChange[]): EditEvent {
  const components = changes.map(({ componentModel, changes: blob }) => ({
    component: componentModel,
    changes: { blob },
  }))
  return { type: COMPONENT_EVENT.BATCH_UPDATE, data: { cardId, components } }
}

function withoutLostNames(component: Component, onCard: readonly Component[]): Component {
  const { actions } = component.blob
  if (!actions?.builder) return component
  // With entries for "a" and "b" and only "a" on the card, "b" is dropped and the rest keep their
  // order.
  const present = (models: ComponentModels) =>
    Object.fromEntries(Object.entries(models).filter(([targetId]) => findByTargetId(onCard, targetId)))
  const before = JSON.stringify(actions.builder)
  // The reviver visits every depth, so nested maps are pruned too. The pattern has no first
  // letter, so it fits both `componentModels` and longer names ending in `ComponentModels`.
  // Parsing makes a copy, which leaves the component's own builder as it was.
  const builder = JSON.parse(before, (key, value) => (/omponentModels$/.test(key) && value ? present(value) : value))
  return JSON.stringify(builder) === before
    ? component
    : { ...component, blob: { ...component.blob, actions: { ...actions, builder } } }
}

/** The container with the copies of what is dragged onto it. */
function withCopies(container: Component, copies: readonly Component[]): Component {
  const { targetId, actions } = container.blob
  // A container without a `targetId` can't be a drop target, so it gets no copies.
  const dragged = copies.filter((copy) => targetId && getTriggerTarget(getRuntime(copy)) === targetId)
  if (dragged.length === 0) return container
  const builder = { ...actions?.builder }
  for (const copy of dragged) ComponentActionsCodec.addDragAndDropComponentModel(builder, copy)
  return { ...container, blob: { ...container.blob, actions: { ...actions, builder } } }
}
