/*
 * Turns stored operations into events and leaves the given card unchanged. The operations run in
 * order over a local list of components, which is replaced after a change of styles or blobs, so a
 * later operation works on what an earlier one left. Targets are looked up by target id, and ids
 * that match nothing are skipped. Cloning shares one map for the whole call, which keeps a
 * component from being copied twice and lets groups name their copied members.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { EditEvent } from '../../editing/EditEvent.ts'
import { applyChanges } from '../applyChanges.ts'
import type { Component, ComponentStyles, NewComponent, RuntimeOperation } from '../Component.ts'
import { computeModelBlobUpdates, computeModelStyleUpdates } from '../computeModelUpdates.ts'
import type { Card } from '../Lesson.ts'
import { nameComponents } from '../nameComponents.ts'
import { COMPONENT_OPERATION, COMPONENT_ORDER, findByTargetId, listOf, type OneOrMore } from './runtime.ts'
import { playSound } from './sounds.ts'

/** Asks the editing service to move components to another layer. */
export interface ReorderRequest {
  src: unknown
  action: (typeof LAYER_ACTIONS)[keyof typeof LAYER_ACTIONS]
  card: Card
  components: Component[]
}

export type RuntimeEvent = EditEvent | ReorderRequest

const LAYER_ACTIONS = {
  [COMPONENT_ORDER.SEND_TO_BACK]: 'sendToBack',
  [COMPONENT_ORDER.SEND_BACKWARDS]: 'sendBackwards',
  [COMPONENT_ORDER.SEND_TO_FRONT]: 'bringToFront',
  [COMPONENT_ORDER.SEND_FORWARDS]: 'bringForwards',
} as const

/** The events that carry the operations out, for the caller to raise. Sounds are played at once. */
export function invokeRuntime(src: unknown, card: Card, operations: OneOrMore<RuntimeOperation>): RuntimeEvent[] {
  const cardId = card.id
  /** As the operations so far have left them. */
  let components = card.components ?? []
  /** What groups call the clones, by the ids of those that were cloned. */
  const clones = new Map<string, string>()

  function findTargets(ids: OneOrMore<string> | undefined): Component[] {
    return listOf(ids).flatMap((targetId) => findByTargetId(components, targetId) ?? [])
  }

  // The targets must come from the current list, because they are matched by identity; objects
  // from before an earlier change would not be found in it.
  function change(targets: Component[], make: (target: Component) => Component): EditEvent[] {
    const changed = targets.map(make)
    // For a component that is no target indexOf gives -1, changed[-1] is undefined, and the
    // component stays as it is.
    components = components.map((component) => changed[targets.indexOf(component)] ?? component)
    return [
      { type: COMPONENT_EVENT.BATCH_STYLES_UPDATE, list: computeModelStyleUpdates(targets, changed) },
      { type: COMPONENT_EVENT.BATCH_UPDATE, list: computeModelBlobUpdates(targets, changed) },
    ].flatMap(({ type, list }) => (list.length > 0 ? [{ src, type, data: { cardId, components: list } }] : []))
  }

  return listOf(operations).flatMap(({ type, target, left, top, order, nav, url, cardId: to }): RuntimeEvent[] => {
    const targets = findTargets(target)
    const restyle = (styles: ComponentStyles, chosen = targets) =>
      change(chosen, (one) => ({ ...one, styles: { ...one.styles, ...styles } }))
    switch (type) {
      case COMPONENT_OPERATION.HIDE:
        return restyle({ visibility: 'hidden' })
      case COMPONENT_OPERATION.SHOW:
        // The builder shows everything whenever it opens a card, and to look at a lesson is no edit.
        return restyle(
          { visibility: 'visible' },
          targets.filter(({ styles }) => styles.visibility === 'hidden'),
        )
      case COMPONENT_OPERATION.MOVE:
        return restyle({ left, top })
      case COMPONENT_OPERATION.CLONE: {
        const named = nameComponents(components)
        // The copies are taken before the originals lose their target id and trigger, so they
        // carry both on.
        const made = targets.flatMap((one) => cloneWithMembers(one, named, clones))
        // Nothing is made when an earlier operation of this call has already cloned the targets,
        // and then the originals are left alone too.
        if (made.length === 0) return []
        const creation = { src, type: COMPONENT_EVENT.BATCH_CREATE, data: { cardId, components: made } }
        return [creation, ...change(targets, withoutCloning)]
      }
      case COMPONENT_OPERATION.REORDER: {
        // An order missing from the table, or none at all, gives undefined and so no request.
        const action = LAYER_ACTIONS[order as keyof typeof LAYER_ACTIONS]
        return action ? targets.map((one) => ({ src, action, card, components: [one] })) : []
      }
      case COMPONENT_OPERATION.NAVIGATE:
        return [{ src, type: CARD_EVENT.NAVIGATE, data: { type: nav, cardId: to } }]
      case COMPONENT_OPERATION.PLAYSOUND:
        playSound(url)
        return []
      default:
        return []
    }
  })
}

/** A group's members come before it. Each is cloned once, however many groups hold it. */
function cloneWithMembers(
  original: Component,
  named: ReadonlyMap<string | undefined, Component>,
  clones: Map<string, string>,
): NewComponent[] {
  // The id is registered below before the members are visited, so groups that hold each other end
  // here instead of recursing forever.
  if (clones.has(original.id)) return []
  const { id, ...clone } = deepcopy(original)
  const blob = { ...original.blob, transientId: generateHouseId(false) }
  clones.set(id, blob.transientId)
  if (original.type !== COMPONENT_TYPE.GROUP) return [{ ...clone, type: original.type, blob }]

  // A name listed twice counts once, an unknown name is dropped, and a group that lists itself is
  // filtered out.
  const members = [...new Set(blob.components)].flatMap((name) => named.get(name) ?? []).filter((one) => one.id !== id)
  const made = members.flatMap((member) => cloneWithMembers(member, named, clones))
  // A member that an earlier group has cloned is not made again, but its clone is still found in
  // the map, so both groups list the same clone.
  blob.components = members.flatMap((member) => clones.get(member.id) ?? [])
  return [...made, { ...clone, type: original.type, blob }]
}

/** The clone stays behind and takes over: what is dragged away clones no more. */
function withoutCloning(component: Component): Component {
  // A change without a value stands for a removal.
  const removed = ['targetId', 'actions.trigger', 'actions.builder'].map((property) => ({ property }))
  return { ...component, blob: applyChanges(component.blob, removed) }
}
