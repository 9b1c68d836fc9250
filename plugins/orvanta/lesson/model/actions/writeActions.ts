/*
 * Works out the changes that store an action on a component, without touching the component or the
 * card. An action is stored in two forms: the builder record that the editor reads back, and the
 * triggers and play operations that are carried out. The operations are worked out first, the
 * builder record is added, and the result is noted if it differs from the present actions. The
 * steps share one list of changes, which also remembers target ids given out on the way, so the
 * same list has to be passed through a whole run.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { BuilderAction, Component, ComponentActions, ComponentModels, SoundEffect } from '../Component.ts'
import { diffProperties } from '../diffProperties.ts'
import type { Card, Lesson } from '../Lesson.ts'
import type { PropertyChange } from '../PropertyChange.ts'
import {
  BUILDER_ACTION,
  type BuilderActionType,
  getChosenComponents,
  getDragAndDropComponentModels,
  getHiddenFirstComponentModels,
  getHideOnSelectComponentModels,
  getReorderComponentModels,
  getShowOnSelectComponentModels,
  read,
} from './builderActions.ts'
import * as Runtime from './runtime.ts'

export interface ActionChange {
  componentModel: Component
  /** Of the blob's `actions` and `targetId`. */
  changes: PropertyChange[]
}

/** What is written, and for which component. */
type Writing = [
  kind: BuilderActionType,
  action: BuilderAction,
  lesson: Lesson | undefined,
  card: Card,
  component: Component,
]

/** The blob changes that give a component its action; for drag and drop also those of what is dragged onto it. */
export function write(...writing: Writing): ActionChange[] {
  const [kind, action, lesson, card, component] = writing
  const changes: ActionChange[] = []
  writeActions(changes, ...writing)
  if (kind !== BUILDER_ACTION.DRAG_AND_DROP) return changes
  for (const draggable of findDraggables(action, card, component)) {
    // Here the draggable is the component and the container its drop target. The shared list lets
    // a target id just given to the container be found again.
    updateActions(changes, kind, action, lesson, card, draggable, component)
  }
  return changes
}

/** Has a component no longer hide itself at the start. What a tap on it shows and hides stays. */
export function writeWithoutHiding(changes: ActionChange[], card: Card, component: Component): void {
  const { hideOnPlay: _, ...lists } = read(component).action.showAndHide ?? {}
  // An empty map chooses nothing: { showComponentModels: {} } falls back to NONE, while {
  // showComponentModels: { t1: true } } stays SHOW_AND_HIDE.
  const hasLists = Object.values(lists).some((models) => Object.keys(models ?? {}).length > 0)
  const kind = hasLists ? BUILDER_ACTION.SHOW_AND_HIDE : BUILDER_ACTION.NONE
  writeActions(changes, kind, { showAndHide: lists }, undefined, card, component)
}

/** Brings all actions of a card up to date, after components have moved or gone. */
export function update(lesson: Lesson | undefined, card: Card): ActionChange[] {
  const components = card.components ?? []
  // From a draggable to the container whose action it follows. The map must be complete before the
  // second loop, since a container may come after its draggables on the card.
  const containers = new Map<Component, Component>()
  for (const container of components) {
    const { actionType, action } = read(container)
    if (actionType !== BUILDER_ACTION.DRAG_AND_DROP) continue
    for (const draggable of findDraggables(action, card, container)) {
      // A duplicated container lists the same ones, but they stay with theirs.
      const isHome = Runtime.getTriggerTarget(Runtime.getRuntime(draggable)) === container.blob?.targetId
      // The first container that lists a draggable holds it until its home turns up: if A and its
      // copy B both list x and x's trigger aims at A, x ends with A in either order.
      if (isHome || !containers.has(draggable)) containers.set(draggable, container)
    }
  }

  const changes: ActionChange[] = []
  for (const component of components) {
    const container = containers.get(component)
    const { actionType, action } = read(container ?? component)
    updateActions(changes, actionType, action, lesson, card, component, container)
  }
  return changes
    .map((entry) => ({ ...entry, changes: entry.changes.filter(({ property }) => property !== 'targetId') }))
    .filter((entry) => entry.changes.length > 0)
}

export function writeActions(changes: ActionChange[], ...writing: Writing): void {
  const [kind, action, , card, component] = writing
  // Target ids given out here are in the list by the time the maps are rewritten below, so both
  // forms name a component alike.
  const runtime = writeRuntime(changes, ...writing)
  // The anchor may be an earlier action's, and what is dragged off is to be free.
  const isAnchorKept = kind !== BUILDER_ACTION.CLONE_ON_DRAG
  // The key counts, not its value: a component with just { anchor: false } that gets a go-to-card
  // action stays free, though the action alone would anchor it.
  if (isAnchorKept && 'anchor' in Runtime.getRestrictors(Runtime.getRuntime(component))) keepAnchor(runtime, component)
  // Rewrites a map to target ids: { 7: true } becomes { t1: true } when component 7 has the target
  // id t1. A key without a component on the card disappears.
  const byTargetIds = (models: ComponentModels) =>
    Object.fromEntries(writeTargetIds(changes, models, card).map((targetId) => [targetId, true]))
  noteActions(changes, component, { ...runtime, builder: copyAction(kind, action, byTargetIds) })
}

export function updateActions(changes: ActionChange[], ...writing: [...Writing, dropTarget?: Component]): void {
  const [, action, , , component, dropTarget] = writing
  const runtime = writeRuntime(changes, ...writing)
  // A draggable gets no builder record here, as the container's record already lists it.
  if (!dropTarget && Object.keys(action).length > 0) {
    runtime.builder = action
    if (Runtime.getRuntime(component).restrictors) keepAnchor(runtime, component)
  }
  noteActions(changes, component, runtime)
}

/** What the stage carries out for an action. Target ids that it had to give out are added to the changes. */
export function writeRuntime(
  changes: ActionChange[],
  ...[kind, action, , card, component, dropTarget]: [...Writing, dropTarget?: Component]
): ComponentActions {
  // Starting from nothing drops the operations of an earlier action unless this one writes them
  // again.
  const runtime: ComponentActions = {}
  const present = Runtime.getRestrictors(Runtime.getRuntime(component))
  // A function, because asking for the target id may give one out and note a change, which should
  // not happen for a kind that has no use for it.
  const self = () => writeTargetId(changes, component)
  const anchor = () => Runtime.setRestrictor(runtime, 'anchor', true)

  switch (kind) {
    case BUILDER_ACTION.NONE:
      if (Object.keys(present).length === 0) break
      // The four are written out in full: { anchorMove: true } gives anchorMove true and the other
      // three false.
      for (const name of Runtime.ANCHORS) Runtime.setRestrictor(runtime, name, Boolean(present[name]))
      break
    case BUILDER_ACTION.ANCHOR:
      Runtime.setRestrictor(runtime, 'anchor', !present.anchor)
      break
    case BUILDER_ACTION.SHOW_AND_HIDE: {
      anchor()
      const { hideOnPlay, hideComponentModels } = action.showAndHide ?? {}
      const hiddenFirst = writeTargetIds(changes, getHiddenFirstComponentModels(action), card)
      const isBackInBuilder = hideOnPlay || hideComponentModels || hiddenFirst.length > 0
      // This has to come before the push below, or the component would stand in the show operation
      // twice. With t2 hidden first and t1 hiding itself, the builder shows t2 and t1, and the
      // presenter hides the same two.
      if (isBackInBuilder) Runtime.setOnBuilderPlay(runtime, Runtime.opShow([...hiddenFirst, self()]))
      if (hideOnPlay) hiddenFirst.push(self())
      if (hiddenFirst.length > 0) Runtime.setOnPresenterPlay(runtime, Runtime.opHide(hiddenFirst))
      const shown = writeTargetIds(changes, getShowOnSelectComponentModels(action), card)
      const hidden = writeTargetIds(changes, getHideOnSelectComponentModels(action), card)
      // Operations without targets are left out, so a component that shows and hides nothing gets
      // no click trigger.
      const operations = [Runtime.opShow(shown), Runtime.opHide(hidden)].filter(({ target }) => target?.length)
      if (operations.length > 0) Runtime.setOnClick(runtime, operations)
      break
    }
    case BUILDER_ACTION.REORDER: {
      anchor()
      const targets = writeTargetIds(changes, getReorderComponentModels(action), card)
      if (targets.length > 0) Runtime.setOnClick(runtime, Runtime.opReorder(targets, action.reorder?.order))
      break
    }
    case BUILDER_ACTION.DRAG_AND_DROP: {
      // Without a drop target this is the container itself, which is held in place and needs no
      // trigger.
      if (!dropTarget) {
        anchor()
        break
      }
      // A failed drop returns to the place stored here, say left 40 and top 20. Once the component
      // has been moved, its actions must be brought up to date, or it would jump back to the old
      // place.
      const { left = 0, top = 0 } = component.styles
      Runtime.setOnPresenterPlay(runtime, Runtime.opReorder(self(), Runtime.COMPONENT_ORDER.SEND_TO_FRONT))
      Runtime.setOnDrag(runtime, writeTargetId(changes, dropTarget), {
        success: playing(action.dragAndDrop?.success),
        failure: [Runtime.opMove(self(), left, top), ...playing(action.dragAndDrop?.failure)],
      })
      break
    }
    case BUILDER_ACTION.CLONE_ON_DRAG:
      Runtime.setOnDrag(runtime, undefined, { start: [Runtime.opClone(self())] })
      break
    case BUILDER_ACTION.GO_TO_CARD:
      anchor()
      Runtime.setOnClick(runtime, Runtime.opNavigate(action.goToCard?.nav, action.goToCard?.cardId))
      break
  }
  return runtime
}

/**
 * Keeps the field that belongs to the kind and drops what other kinds left. NONE and ANCHOR give
 * an empty record, as the anchor is stored in the restrictors.
 */
function copyAction(
  kind: BuilderActionType,
  { showAndHide, reorder, dragAndDrop, cloneOnDrag, goToCard }: BuilderAction,
  byTargetIds: (models: ComponentModels) => ComponentModels,
): BuilderAction {
  switch (kind) {
    case BUILDER_ACTION.SHOW_AND_HIDE: {
      const {
        showComponentModels: shown,
        hideComponentModels: hidden,
        hiddenFirstComponentModels: first,
      } = showAndHide ?? {}
      // A missing map stays missing, because writeRuntime takes even an empty hideComponentModels
      // as a reason to show the component again in the builder.
      const maps = {
        showComponentModels: shown && byTargetIds(shown),
        hideComponentModels: hidden && byTargetIds(hidden),
        hiddenFirstComponentModels: first && byTargetIds(first),
      }
      return { showAndHide: { ...showAndHide, ...maps } }
    }
    case BUILDER_ACTION.REORDER:
      return { reorder: { ...reorder, componentModels: byTargetIds(reorder?.componentModels ?? {}) } }
    case BUILDER_ACTION.DRAG_AND_DROP:
      return { dragAndDrop: { ...dragAndDrop, componentModels: byTargetIds(dragAndDrop?.componentModels ?? {}) } }
    case BUILDER_ACTION.CLONE_ON_DRAG:
      return { cloneOnDrag: { ...cloneOnDrag } }
    case BUILDER_ACTION.GO_TO_CARD:
      return { goToCard: { ...goToCard } }
    default:
      return {}
  }
}

/**
 * A container that lists itself is left out, or it would be written a second time as something to
 * drop onto itself.
 */
function findDraggables(action: BuilderAction, card: Card, container: Component): Component[] {
  const chosen = getChosenComponents(getDragAndDropComponentModels(action), card.components)
  return chosen.filter(({ id }) => id !== container.id)
}

function playing(effect: SoundEffect | undefined) {
  // A local path is preferred to the sound's own address, but an effect without a sound gives no
  // operation.
  return effect?.sound ? [Runtime.opPlaySound(effect._localPath ?? effect.sound)] : []
}

/** What the teacher has chosen for the anchor outlasts a change of the action. */
function keepAnchor(runtime: ComponentActions, component: Component): void {
  runtime.restrictors = { anchor: Runtime.shouldHaveAnchor(component) }
}

function writeTargetIds(changes: ActionChange[], models: ComponentModels, card: Card): string[] {
  return getChosenComponents(models, card.components).map((component) => writeTargetId(changes, component))
}

function writeTargetId(changes: ActionChange[], component: Component): string {
  // The component is not changed during a run, so an id given out earlier is found in the list
  // alone. Without this lookup a second call would give out another.
  const given = entryOf(changes, component)?.changes.find(({ property }) => property === 'targetId')?.value
  const known = component.blob?.targetId ?? given
  if (typeof known === 'string') return known
  const targetId = generateHouseId()
  note(changes, component, { property: 'targetId', value: targetId })
  return targetId
}

function noteActions(changes: ActionChange[], component: Component, value: ComponentActions): void {
  const old = Runtime.getRuntime(component)
  // Equal actions leave no entry, so bringing a whole card up to date reports just what differs.
  if (diffProperties(old, value).length > 0) note(changes, component, { property: 'actions', value, old })
}

/** One entry for a component, and in it the latest change of each property. */
function note(changes: ActionChange[], componentModel: Component, change: PropertyChange): void {
  const entry = entryOf(changes, componentModel)
  if (entry) entry.changes = [...entry.changes.filter(({ property }) => property !== change.property), change]
  else changes.push({ componentModel, changes: [change] })
}

function entryOf(changes: ActionChange[], { id }: Component): ActionChange | undefined {
  return changes.find(({ componentModel }) => componentModel.id === id)
}
