/*
 * Reads and edits the builder record of a component's actions, which holds the choice made in the
 * editor. The kind of action is not stored beside it but follows from which field is filled.
 * Reading hands out a shallow copy and the editors replace the nested records in it, so the
 * component itself stays unchanged. Chosen components are kept as maps whose keys are target ids,
 * or own ids until a target id exists, so lookups and editors deal with both.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import type { BuilderAction, Component, ComponentModels, NewComponent, SoundEffect } from '../Component.ts'
import { findByTargetId, getRuntime } from './runtime.ts'

export const BUILDER_ACTION = namesOf(
  'NONE',
  'ANCHOR',
  'REORDER',
  'SHOW_AND_HIDE',
  'DRAG_AND_DROP',
  'CLONE_ON_DRAG',
  'GO_TO_CARD',
)

export type BuilderActionType = keyof typeof BUILDER_ACTION
type Action = BuilderAction | null | undefined

/**
 * The order decides when several fields are filled: a record with both anchor and goToCard reads
 * as ANCHOR.
 */
const FIELDS = [
  ['anchor', BUILDER_ACTION.ANCHOR],
  ['reorder', BUILDER_ACTION.REORDER],
  ['showAndHide', BUILDER_ACTION.SHOW_AND_HIDE],
  ['dragAndDrop', BUILDER_ACTION.DRAG_AND_DROP],
  ['cloneOnDrag', BUILDER_ACTION.CLONE_ON_DRAG],
  ['goToCard', BUILDER_ACTION.GO_TO_CARD],
] as const

/**
 * A field counts as soon as it holds an object, even an empty one: { reorder: {} } gives REORDER,
 * while {} and null give NONE.
 */
export function readActionType(action: Action): BuilderActionType {
  return FIELDS.find(([field]) => action?.[field])?.[1] ?? BUILDER_ACTION.NONE
}

/** The action comes as a copy, which the editors below may change. */
export function read(component: NewComponent | undefined): { actionType: BuilderActionType; action: BuilderAction } {
  // The copy covers the top level alone. The nested records are still the component's, which is
  // why an edit has to replace them.
  const action = { ...getRuntime(component).builder }
  return { actionType: readActionType(action), action }
}

export const getShowOnSelectComponentModels = (action: Action) => action?.showAndHide?.showComponentModels ?? {}
export const getHideOnSelectComponentModels = (action: Action) => action?.showAndHide?.hideComponentModels ?? {}
/** Of those that a tap shows, the ones that are hidden until then. */
export const getHiddenFirstComponentModels = (action: Action) => action?.showAndHide?.hiddenFirstComponentModels ?? {}
export const getReorderComponentModels = (action: Action) => action?.reorder?.componentModels ?? {}
export const getDragAndDropComponentModels = (action: Action) => action?.dragAndDrop?.componentModels ?? {}
export const getReorderType = (action: Action) => action?.reorder?.order
export const getGoToCardType = (action: Action) => action?.goToCard?.nav
export const getGoToCardId = (action: Action) => action?.goToCard?.cardId

/** It starts hidden by an action of its own. */
export const hidesItself = (component: NewComponent) => Boolean(read(component).action.showAndHide?.hideOnPlay)

/** The components that a map names. One that has no target id yet stands in it under its own id until it is written. */
export function getChosenComponents(models: ComponentModels, components: readonly Component[]): Component[] {
  // The result follows the order of the map's keys, not that of the card, and a key that matches
  // no component is dropped.
  return Object.keys(models).flatMap(
    (key) => findByTargetId(components, key) ?? components.find(({ id }) => id === key) ?? [],
  )
}

function editorOf(field: 'showAndHide' | 'reorder' | 'dragAndDrop', map: string, isChosen: boolean) {
  return (action: BuilderAction, component: Component): void => {
    const key = component.blob?.targetId ?? component.id
    // Both possible keys go first, so that the component is not listed twice: added as 7 before it
    // had a target id and again as t1 afterwards, it is left under t1 alone.
    const { [key]: _, [component.id]: __, ...others } = Reflect.get(action[field] ?? {}, map) ?? {}
    Object.assign(action, { [field]: { ...action[field], [map]: isChosen ? { ...others, [key]: true } : others } })
  }
}

export const addShowOnSelectComponentModel = editorOf('showAndHide', 'showComponentModels', true)
export const removeShowOnSelectComponentModel = editorOf('showAndHide', 'showComponentModels', false)
export const addHideOnSelectComponentModel = editorOf('showAndHide', 'hideComponentModels', true)
export const removeHideOnSelectComponentModel = editorOf('showAndHide', 'hideComponentModels', false)
export const addHiddenFirstComponentModel = editorOf('showAndHide', 'hiddenFirstComponentModels', true)
export const removeHiddenFirstComponentModel = editorOf('showAndHide', 'hiddenFirstComponentModels', false)
export const addReorderComponentModel = editorOf('reorder', 'componentModels', true)
export const removeReorderComponentModel = editorOf('reorder', 'componentModels', false)
export const addDragAndDropComponentModel = editorOf('dragAndDrop', 'componentModels', true)
export const removeDragAndDropComponentModel = editorOf('dragAndDrop', 'componentModels', false)

/**
 * A new record is set, so the chosen components and the failure sound stay and the component's own
 * record is untouched.
 */
export function setDragAndDropSuccess(action: BuilderAction, success: SoundEffect | undefined): void {
  action.dragAndDrop = { ...action.dragAndDrop, success }
}

export function setDragAndDropFailure(action: BuilderAction, failure: SoundEffect | undefined): void {
  action.dragAndDrop = { ...action.dragAndDrop, failure }
}

export function setEffectSound(sound: string | undefined): SoundEffect {
  return { sound }
}
