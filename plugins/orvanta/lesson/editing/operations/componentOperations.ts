/*
 * Turns component events into messages committed to the session, or into changes of who has what
 * selected. A table maps each event type to an operation, and small helpers first bring the
 * event's data into one form, since components may come as ids or objects, singly or in lists. New
 * components go through `prepareComponents` before any commit, because members of a group can be
 * named by id once those ids are settled. Results are then looked up in `session.lesson`, which
 * the commits have changed.
 */
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { TOOL_NAME } from '../../commands/LESSON_EVENT_TABLES.ts'
import { listOf } from '../../model/actions/runtime.ts'
import type { Component, NewComponent } from '../../model/Component.ts'
import { findCardById, findComponentById } from '../../model/findCardById.ts'
import type { PropertyChange } from '../../model/PropertyChange.ts'
import { openComponent } from '../../model/storedForm.ts'
import type { ChangeEntry, ComponentChanges, EditData, EditEvent } from '../EditEvent.ts'
import type { LessonSession } from '../LessonSession.ts'

/**
 * What comes back depends on the event: created components, a panel's answer or nothing. A caller
 * has to know the event to use it.
 */
export type Operation = (session: LessonSession, data: EditData, event: EditEvent) => unknown

/** What each component event does. */
export const COMPONENT_OPERATIONS: Record<string, Operation> = {
  // Undefined when the card isn't found, as the list of created components is then empty.
  [COMPONENT_EVENT.CREATE]: (session, { cardId, component }) => createComponents(session, cardId, listOf(component))[0],
  [COMPONENT_EVENT.BATCH_CREATE]: (session, data) => createBatch(session, data, COMPONENT_EVENT.BATCH_CREATE),
  // Differs from a batch creation just in the type of the note that is left.
  [COMPONENT_EVENT.CREATE_DUPLICATE]: (session, data) => createBatch(session, data, CARD_EVENT.ANNOTATIONS_ADDED),

  [COMPONENT_EVENT.REMOVE](session, { component }) {
    session.presence.clearComponents()
    // One message for each id, where the batch event below sends all ids in one.
    for (const id of idsOf(component)) session.commit({ type: 'componentRemove', data: { id } })
  },
  [COMPONENT_EVENT.BATCH_REMOVE](session, { components }) {
    session.presence.clearComponents()
    session.commit({ type: 'componentBatchRemove', data: { components: idsOf(components) } })
  },

  [COMPONENT_EVENT.UPDATE]: updateOne,
  [COMPONENT_EVENT.STYLES_UPDATE]: updateOne,
  [COMPONENT_EVENT.BATCH_UPDATE]: updateBatch,
  [COMPONENT_EVENT.BATCH_STYLES_UPDATE]: updateBatch,

  [COMPONENT_EVENT.SELECT]: (session, data, { src }) => select(session, data, src, true),
  [COMPONENT_EVENT.CLEAR_SELECTION]: (session, data, { src }) => select(session, data, src, false),
  [COMPONENT_EVENT.ACTIONS_EDIT]: (session, { card, component }) =>
    session.panels.activate({ toolName: TOOL_NAME.CARD_ACTIONS, card, component }),

  [COMPONENT_EVENT.GROUP](session, { cardId = '', component: given }) {
    // Preparing gives the group its ordinal and turns its members' temporary names into ids, which
    // the message below then lists. An unknown card yields nothing here, so nothing is committed.
    const [component] = prepareComponents(session, cardId, listOf(given))
    if (!component) return undefined
    const { id, styles, blob } = component
    session.commit({
      type: 'componentGroupCreate',
      data: { cardId, id, components: blob.components ?? [], styles, component },
    })
    if (getFocusOnCreateComponent(listOf(given)).length > 0) setCurrentSelection(session, cardId, [component])
    return findComponentById(session.lesson, id)
  },
  [COMPONENT_EVENT.UNGROUP](session, { component }) {
    for (const id of idsOf(component)) session.commit({ type: 'componentGroupRemove', data: { id } })
  },

  [COMPONENT_EVENT.PICKED]: (session, { component }) => void session.params.onPick?.(component as Component),
}

/** Adds components to a card in front of the others, and selects those that ask for it. */
export function createComponents(session: LessonSession, cardId = '', given: readonly unknown[]): Component[] {
  // The old selection goes first, even if no new component asks for the focus.
  session.presence.clearComponents()
  const components = prepareComponents(session, cardId, given)
  for (const component of components) session.commit({ type: 'componentCreate', data: { cardId, component } })
  const focused = getFocusOnCreateComponent(components)
  if (focused.length > 0) setCurrentSelection(session, cardId, focused)
  // Read after the commits, so callers get the components as the lesson holds them. One that isn't
  // found there is returned as it was prepared.
  const added = findCardById(session.lesson, cardId)?.components ?? []
  return components.map((component) => added.find(({ id }) => id === component.id) ?? component)
}

/** The components with ids and ordinals. Groups among them name their members by id from here on. */
export function prepareComponents(session: LessonSession, cardId: string, given: readonly unknown[]): Component[] {
  const present = findCardById(session.lesson, cardId)?.components
  if (!present) return []
  // A missing ordinal counts as 0, and so does an empty card, whose first new component therefore
  // gets 10.
  let front = present.reduce((most, { ordinal = 0 }) => Math.max(most, ordinal), 0)
  const components = (given as NewComponent[]).map((one): Component => {
    // A temporary id is passed on as undefined; any other id is kept.
    const component = openComponent({ ...one, id: one.id?.startsWith('tmp_') ? undefined : one.id })
    // With 30 as the highest ordinal, two components without one get 40 and 50. One that brings
    // 100 keeps it, and the next gets 110; one that brings 5 keeps it and leaves `front` as it is.
    front = Math.max(front, component.ordinal ?? front + 10)
    return { ...component, ordinal: component.ordinal ?? front }
  })
  // Maps temporary names to final ids. New components come after those present, so they win where
  // both have the same name.
  const ids = new Map(
    [...present, ...components].map(({ id, blob, transientId }) => [blob.transientId ?? transientId, id]),
  )
  return components.map((component) => {
    // A name that isn't in the map stays as it is, so members already named by id pass through.
    const members = component.blob.components?.map((name) => ids.get(name) ?? name)
    return members ? { ...component, blob: { ...component.blob, components: members } } : component
  })
}

/** Of those that ask for the focus, a group stands for its members. */
export function getFocusOnCreateComponent<Created>(components: readonly Created[]): Created[] {
  // If group g and its members a and b all ask, the result is g alone. If a asks and g doesn't, a
  // stays, because members are gathered from asking components.
  const asking = (components as readonly NewComponent[]).filter(({ _focusOnCreate }) => _focusOnCreate)
  const members = asking.flatMap(({ blob }) => blob?.components ?? [])
  return asking.filter(({ id }) => !id || !members.includes(id)) as Created[]
}

/**
 * Clearing first makes this a replacement; without it the components would be selected besides the
 * earlier ones.
 */
export function setCurrentSelection(session: LessonSession, cardId: string, components: EditData['components']): void {
  session.presence.clearComponents()
  session.presence.selectComponents({ cardId, components: idsOf(components), selected: true })
}

/**
 * Takes a single entry or a list, of ids or of objects. Entries without an id drop out, so the
 * result can be shorter than what was given.
 */
export function idsOf(components: EditData['component'] | EditData['components']): string[] {
  return listOf<unknown>(components).flatMap((one) => (typeof one === 'string' ? one : ((one as Component)?.id ?? [])))
}

function createBatch(session: LessonSession, { cardId, components = [] }: EditData, type: string): Component[] {
  const created = createComponents(session, cardId, components)
  // Noted after creation, so that the note carries the components with their final ids and
  // ordinals.
  session.leaveNotes([{ type, cardId, components: created }])
  return created
}

function updateOne(session: LessonSession, { component, changes }: EditData): void {
  // Just the first component is updated. Styles and content travel as separate messages, styles
  // first, and an empty list sends none.
  const [id] = idsOf(component)
  const { blob, styles } = readChanges(changes)
  if (id && styles.length > 0) session.commit({ type: 'componentStylesUpdate', data: { id, styles } })
  if (id && blob.length > 0) session.commit({ type: 'componentUpdate', data: { id, blob } })
}

function updateBatch(session: LessonSession, data: EditData): void {
  const entries = ((data.components ?? []) as ChangeEntry[]).flatMap(({ component, componentId, changes }) => {
    // An explicit `componentId` wins over the component's own id, and an entry with neither is
    // skipped. An entry with both styles and content appears in both messages below.
    const id = componentId ?? component?.id
    return id ? [{ id, ...readChanges(changes) }] : []
  })
  const componentStyles = entries.flatMap(({ id, styles }) => (styles.length > 0 ? [{ id, styles }] : []))
  const components = entries.flatMap(({ id, blob }) => (blob.length > 0 ? [{ id, blob }] : []))
  if (componentStyles.length > 0) session.commit({ type: 'componentBatchStylesUpdate', data: { componentStyles } })
  if (components.length > 0) session.commit({ type: 'componentBatchUpdate', data: { components } })
}

function readChanges({ blob = [], styles = [] }: ComponentChanges = {}) {
  // Styles may come nested by one level: [[a, b], [c]] becomes [a, b, c]. Missing changes give two
  // empty lists, which the callers skip.
  return { blob, styles: styles.flat() as PropertyChange[] }
}

/** An event that names no component clears the whole selection. */
function select(session: LessonSession, { cardId, component }: EditData, src: unknown, wanted: boolean): void {
  const named = idsOf(component)
  // With nothing named, the user's own selected components stand in and are deselected, even for a
  // select event. If there are none either, nothing is sent.
  const components = named.length > 0 ? named : session.presence.myComponentIds
  if (components.length > 0)
    session.presence.selectComponents({ cardId, components, src, selected: wanted && named.length > 0 })
}
