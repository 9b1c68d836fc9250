/*
 * Turns commands on a card's components, such as moves, layering, grouping, pasting and removal,
 * into edit events for the receivers that the asking view supplies. Commands known by an action
 * name enter through callAction, which finds a step or an entry of ACTIONS. Geometry edits share
 * one path: change brings group boxes up to date, a rule makes changed copies, and
 * sendBatchStyleChanges reduces both lists to events. Events leave through send, which adds the
 * card id and picks the receiver; mode switches go to onModeChange instead. The service keeps no
 * state, so a request has to bring the current card and components.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, CARD_TYPE, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditData } from '../editing/EditEvent.ts'
import type { Component, ComponentBlob, NewComponent, RuntimeOperation } from '../model/Component.ts'
import { ComponentRuntime } from '../model/ComponentRuntime.ts'
import { hasExclusiveContent } from '../model/cardKinds.ts'
import { getCardSize } from '../model/cardSizes.ts'
import { computeModelBlobUpdates } from '../model/computeModelUpdates.ts'
import type { Card } from '../model/Lesson.ts'
import type { StyleChange } from '../model/PropertyChange.ts'
import { readPixels } from '../model/readPixels.ts'
import { flushPendingChanges } from '../stage/card/pendingChanges.ts'
import { computeGroupInteraction } from '../stage/controls/computeGroupInteraction.ts'
import { CardGroups } from '../stage/geometry/groups.ts'
import type { Point } from '../stage/geometry/Point.ts'
import { addMedia } from './addMedia.ts'
import {
  type Axis,
  alignComponents,
  distributeComponents,
  type Edge,
  moveComponent,
  type Turn,
  turnComponent,
} from './arrangeComponents.ts'
import { COMPONENT_ACTION_TYPES as ACTION, type ComponentAction } from './COMPONENT_ACTION_TYPES.ts'
import { changeEvents } from './changeEvents.ts'
import { copyComponents, shiftCopy } from './copyComponents.ts'
import { generateComponentData, type PastedContent } from './generateComponentData.ts'
import { groupComponents, isGroup, outermost, withMembers } from './groupComponents.ts'
import { TOOL_NAME } from './LESSON_EVENT_TABLES.ts'
import { type LayerMove, readLayers, reorderComponents } from './reorderComponents.ts'
import { type EditHandlers, sendEdit } from './sendEdit.ts'
import { type AnchorKind, toggleAnchor } from './toggleAnchor.ts'

interface SourceProps extends EditHandlers {
  /** Puts the asking stage into an interaction mode, or back into its usual one. */
  onModeChange?: (mode?: 'cropImage' | 'editPoints' | 'editOrigin') => unknown
}

/** The view that asks, or its properties. Its own receivers get the events, as a page may show several lessons. */
export type EditSource = SourceProps | { props: SourceProps }

export interface EditRequest {
  src: EditSource
  card: Card
  /** Usually the selection. */
  components?: readonly Component[]
  /** The edit is applied and shared, but is no step of undo. */
  skipHistory?: boolean
  /**
   * Marks the edit as coming from a played lesson; invokeRuntime sets it, and send puts it on the
   * event only when it is true.
   */
  isPlayed?: boolean
}

/**
 * Pixels across and down for each key move. Each step has one zero, and moveComponent relies on
 * that: it moves along a single axis and ignores the second number when the first isn't 0.
 */
const STEPS = {
  [ACTION.BUMP_LEFT]: [-1, 0],
  [ACTION.BUMP_RIGHT]: [1, 0],
  [ACTION.BUMP_UP]: [0, -1],
  [ACTION.BUMP_DOWN]: [0, 1],
  [ACTION.SHIFT_LEFT]: [-20, 0],
  [ACTION.SHIFT_RIGHT]: [20, 0],
  [ACTION.SHIFT_UP]: [0, -20],
  [ACTION.SHIFT_DOWN]: [0, 20],
} as const

export type MoveAction = keyof typeof STEPS

/** How far a key goes that asks for a move. */
export function stepOf(action = ''): Point | undefined {
  // An own-key test keeps inherited names such as 'toString' from passing as steps; the default ''
  // fails it too, so a missing action gives undefined.
  if (!Object.hasOwn(STEPS, action)) return undefined
  const [x, y] = STEPS[action as MoveAction]
  return { x, y }
}

const service = {
  addMedia,

  callAction({ action, ...request }: EditRequest & { action: ComponentAction | (string & {}) }): void {
    // Steps are tried first because they carry numbers and aren't in ACTIONS. A name found in
    // neither place does nothing and raises no error.
    if (Object.hasOwn(STEPS, action)) service.move(request, action as MoveAction)
    else ACTIONS.get(action)?.(request)
  },

  move(request: EditRequest, action: MoveAction): void {
    const [across, down] = STEPS[action]
    change(request, (components) => components.map((component) => moveComponent(component, across, down)))
  },

  rotate(request: EditRequest, turn: Turn): void {
    change(request, (components) => components.map((component) => turnComponent(component, turn)))
  },

  align: (request: EditRequest, axis: Axis, edge: Edge) => change(request, (all) => alignComponents(all, axis, edge)),
  distributeHorizontal: (request: EditRequest) => change(request, (all) => distributeComponents(all, 'horizontal')),
  distributeVertical: (request: EditRequest) => change(request, (all) => distributeComponents(all, 'vertical')),

  sendToBack: (request: EditRequest) => reorder(request, 'sendToBack'),
  sendBackwards: (request: EditRequest) => reorder(request, 'sendBackwards'),
  bringForwards: (request: EditRequest) => reorder(request, 'bringForwards'),
  bringToFront: (request: EditRequest) => reorder(request, 'bringToFront'),

  toggleAnchor: (request: EditRequest) => anchor(request, 'anchor'),
  toggleAnchorMove: (request: EditRequest) => anchor(request, 'anchorMove'),
  toggleAnchorResize: (request: EditRequest) => anchor(request, 'anchorResize'),
  toggleAnchorRotate: (request: EditRequest) => anchor(request, 'anchorRotate'),

  /** Sends how the copies differ from the request's components, with the members and lines that they take along. */
  sendBatchStyleChanges(request: EditRequest, changed: Component[]): void {
    const { card, components = [] } = request
    // The two lists that come back serve as before and after. changeEvents drops an event without
    // differences, so an edit that leaves everything where it was sends nothing.
    const { selectedComponents, movingComponents } = computeGroupInteraction(card, [...components], changed)
    for (const { type, data } of changeEvents(card.id, selectedComponents, movingComponents)) send(request, type, data)
  },

  updateBatchChanges(request: Pick<EditRequest, 'src'>, cardId: string, components: StyleChange[]): void {
    send(request, COMPONENT_EVENT.BATCH_STYLES_UPDATE, { cardId, components })
  },

  /** With nothing chosen, removes what covers the whole card and can't be selected. */
  remove(request: EditRequest): void {
    const { card, components = [] } = request
    const covers: string[] = [COMPONENT_TYPE.REVEALER, COMPONENT_TYPE.LEARNINGACTIVITY]
    // At most one cover goes per call, the first in the card's order, and it is used only when the
    // request names no components.
    const cover = card.components.filter(({ type }) => covers.includes(type)).slice(0, 1)
    const doomed = components.length > 0 ? withMembers(card.components, components) : cover
    const [component] = doomed
    if (!component) return
    // A group goes out as a batch even when it is alone in the list; the single REMOVE is left for
    // one plain component.
    if (doomed.length > 1 || isGroup(component)) send(request, COMPONENT_EVENT.BATCH_REMOVE, { components: doomed })
    else send(request, COMPONENT_EVENT.REMOVE, { component })
  },

  group(request: EditRequest): void {
    const { components = [] } = request
    // A group needs two components; with fewer, neither event is sent.
    if (components.length < 2) return
    const { group, members } = groupComponents(components)
    // Only members whose blob differs from the original are sent, and they go before GROUP, so
    // their changes are already out when the group itself is announced.
    const named = computeModelBlobUpdates([...components], members)
    if (named.length > 0) send(request, COMPONENT_EVENT.BATCH_UPDATE, { components: named })
    send(request, COMPONENT_EVENT.GROUP, { component: group })
  },

  ungroup(request: EditRequest): void {
    const groups = request.components?.filter(isGroup) ?? []
    // The selection is cleared once, before the first UNGROUP, and carries all chosen components,
    // not just the groups. A request without any group leaves the selection alone.
    if (groups.length > 0) service.clearSelection(request)
    for (const component of groups) send(request, COMPONENT_EVENT.UNGROUP, { component })
  },

  async duplicate(request: EditRequest): Promise<void> {
    // Members are collected before copying, so that copyComponents can point a copied group at the
    // copies of its members. The shift of 15 pixels keeps a copy from hiding its original.
    const copies = copyComponents(chosenWithMembers(request)).map((copy) => shiftCopy(copy, 15, 15))
    await addAndSelect(request, COMPONENT_EVENT.CREATE_DUPLICATE, copies)
  },

  /** Copies of components of one card, placed for another. Nothing is sent. */
  async _clone(targetCard: Card, components: Component[], sourceCard = targetCard): Promise<Component[]> {
    const { width, height } = getCardSize(targetCard)
    // Shifts by 25 pixels, or back to 0 when that would put the start past the card's limit. At a
    // width of 800, a left of 700 becomes 725, while 780 would reach 805 and so gets -780, which
    // is 0. Each axis is decided by itself, and the component's own size plays no part.
    const step = (place: number, limit: number) => (place + 25 > limit ? -place : 25)
    return copyComponents(withMembers(sourceCard.components, components)).map((copy) =>
      shiftCopy(copy, step(readPixels(copy.styles.left), width), step(readPixels(copy.styles.top), height)),
    )
  },

  generateComponentData: async (content: PastedContent) => generateComponentData(content),

  /** Adds the components under new ids, and resolves with them as they were added. */
  async paste(src: EditSource, card: Card, components: NewComponent | NewComponent[]): Promise<Component[]> {
    // Accepts one component or a list; flat makes a list of either. An empty list sends nothing
    // and resolves with an empty list.
    const copies = copyComponents([components].flat())
    await addAndSelect({ src, card }, COMPONENT_EVENT.BATCH_CREATE, copies)
    return copies
  },

  /** Gives a picture that stood in for an upload its final address. */
  updateComponentResourceUrl(src: EditSource, card: Card, component: Component, url: string): void {
    // With skipHistory the new address is no step of its own, so the user's next undo reaches the
    // edit before it.
    updateBlob({ src, card, skipHistory: true }, component, 'url', url)
  },

  clearSelection(request: EditRequest): void {
    send(request, COMPONENT_EVENT.CLEAR_SELECTION, { component: request.components ?? [] })
  },

  undo({ isRedo = false, ...request }: Omit<EditRequest, 'card'> & { card?: Card; isRedo?: boolean }): void {
    // Edits still waiting have to be sent before the history moves; otherwise they would arrive
    // after the undo and land on top of the restored state.
    flushPendingChanges()
    send(request, CARD_EVENT.HISTORY_CHANGE, { isRedo })
  },

  commitAnnotation: flushPendingChanges,

  invokeRuntime({ ops = [], ...given }: EditRequest & { ops?: RuntimeOperation | RuntimeOperation[] }): void {
    const request = { ...given, isPlayed: true }
    // Results that name an action are gathered by that action, while ready events are sent at
    // once. Two results for the same action thus become one call with both lists of components, in
    // the order they came, which matters for layering, where the chosen components are moved
    // together.
    const reordered = new Map<string, Component[]>()
    for (const result of ComponentRuntime.invokeRuntime(request.src, request.card, ops)) {
      if ('action' in result)
        reordered.set(result.action, [...(reordered.get(result.action) ?? []), ...result.components])
      else send(request, result.type, result.data)
    }
    // Runs after all direct events are out. The request carries isPlayed, so the events of these
    // actions are marked in the same way.
    for (const [action, components] of reordered) service.callAction({ ...request, action, components })
  },
}

/** What can be done with the components of a card. It changes no record: it works out edit events and sends them. */
export const ComponentEditingService = service

/**
 * Has to stand after service, since its methods are read here while the map is built; callAction
 * reads the map only when called. The first block works because the value of each of those actions
 * is also the name of a method. The methods are stored unbound, so they must refer to service and
 * not to this.
 */
const ACTIONS = new Map<string, (request: EditRequest) => unknown>([
  ...(
    [
      ACTION.DUPLICATE,
      ACTION.REMOVE,
      ACTION.BRING_TO_FRONT,
      ACTION.BRING_FORWARDS,
      ACTION.SEND_TO_BACK,
      ACTION.SEND_BACKWARDS,
      ACTION.ANCHOR,
      ACTION.ANCHOR_MOVE,
      ACTION.ANCHOR_RESIZE,
      ACTION.ANCHOR_ROTATE,
      ACTION.GROUP,
      ACTION.UNGROUP,
      ACTION.DISTRIBUTE_HORIZONTAL,
      ACTION.DISTRIBUTE_VERTICAL,
    ] as const
  ).map((name) => [name, service[name]] as const),
  [ACTION.ROTATE_CLOCKWISE, (request) => service.rotate(request, 'CLOCKWISE')],
  [ACTION.ROTATE_COUNTER_CLOCKWISE, (request) => service.rotate(request, 'COUNTER_CLOCKWISE')],
  [ACTION.FLIP_HORIZONTAL, (request) => service.rotate(request, 'FLIP_HORIZONTAL')],
  [ACTION.FLIP_VERTICAL, (request) => service.rotate(request, 'FLIP_VERTICAL')],
  [ACTION.ALIGN_HORIZONTAL_LEFT, (request) => service.align(request, 'horizontal', 0)],
  [ACTION.ALIGN_HORIZONTAL_CENTER, (request) => service.align(request, 'horizontal', 0.5)],
  [ACTION.ALIGN_HORIZONTAL_RIGHT, (request) => service.align(request, 'horizontal', 1)],
  [ACTION.ALIGN_VERTICAL_TOP, (request) => service.align(request, 'vertical', 0)],
  [ACTION.ALIGN_VERTICAL_MIDDLE, (request) => service.align(request, 'vertical', 0.5)],
  [ACTION.ALIGN_VERTICAL_BOTTOM, (request) => service.align(request, 'vertical', 1)],
  [ACTION.CROP_IMAGE, ({ src }) => propsOf(src).onModeChange?.(ACTION.CROP_IMAGE)],
  [ACTION.EDIT_POINTS, ({ src }) => propsOf(src).onModeChange?.(ACTION.EDIT_POINTS)],
  [ACTION.EDIT_ORIGIN, ({ src }) => propsOf(src).onModeChange?.(ACTION.EDIT_ORIGIN)],
  [ACTION.STOP_EDITING_POINTS, ({ src }) => propsOf(src).onModeChange?.()],
  [ACTION.STOP_EDITING_PIVOT, ({ src }) => propsOf(src).onModeChange?.()],
  [ACTION.ACTIONS, (request) => send(request, COMPONENT_EVENT.ACTIONS_EDIT, subjectOf(request))],
  [
    ACTION.CONFIGURE,
    (request) => send(request, CARD_EVENT.ACTIVATE_TOOL, { toolName: TOOL_NAME.EMBEDDABLE, ...subjectOf(request) }),
  ],
  [
    ACTION.DISPLAY_LINK,
    (request) => request.components?.map((one) => updateBlob(request, one, 'isLink', !one.blob?.isLink)),
  ],
])

/**
 * A view is told from bare properties by its 'props' key, so a properties object must not have a
 * key of that name.
 */
const propsOf = (src: EditSource): SourceProps => ('props' in src ? src.props : src)
/**
 * Events about a single component take the first of the request; with none, component is
 * undefined.
 */
const subjectOf = ({ card, components }: EditRequest) => ({ card, component: components?.[0] })
const chosenWithMembers = ({ card, components = [] }: EditRequest) => withMembers(card.components, components)

function send(request: Omit<EditRequest, 'card'> & { card?: Card }, type: string, data?: EditData) {
  // The request's components aren't passed on by themselves; a caller puts what the event needs
  // into data.
  const { src, card, skipHistory, isPlayed } = request
  const { onCardEvent, onComponentEvent } = propsOf(src)
  // The type decides the receiver: values of CARD_EVENT go to onCardEvent, anything else to
  // onComponentEvent. A new card event must therefore be in that table to arrive at the right
  // place.
  const isForCard = Object.values<string>(CARD_EVENT).includes(type)
  // data is spread last, so a cardId given by the caller wins over the request's card. The two
  // flags are left out entirely when they aren't set.
  const event = {
    src,
    type,
    data: { cardId: card?.id, ...data },
    ...(skipHistory && { skipHistory }),
    ...(isPlayed && { isPlayed }),
  }
  // The result is handed back so that addAndSelect can wait for one event before it sends the
  // next.
  return sendEdit(isForCard ? onCardEvent : onComponentEvent, event)
}

function change(request: EditRequest, rule: (components: readonly Component[]) => Component[]): void {
  const components = asDrawn(request)
  // The components as drawn are also the "before" side of the comparison. Were the stored ones
  // used, an outdated group box would count as part of the change.
  if (components.length > 0) service.sendBatchStyleChanges({ ...request, components }, rule(components))
}

/** What is stored of a group's box may be from before its members moved. */
function asDrawn({ card, components = [] }: EditRequest): Component[] {
  // Built from the whole card, since a group's bounds depend on members that needn't be in the
  // request.
  const groups = new CardGroups(card.components)
  return components.map((one) => (isGroup(one) ? groups.withBounds(one) : one))
}

function reorder(request: EditRequest, move: LayerMove): void {
  const oldOrder = readLayers(request.card.components)
  // Members are added to the chosen ids, so a group changes layers together with what it holds.
  const chosenIds = chosenWithMembers(request).map(({ id }) => id)
  const order = reorderComponents(oldOrder, chosenIds, move)
  // Compares the two orders place by place. Bringing the frontmost component to the front gives
  // the same ids at the same places, so no event and no step of undo arise.
  const isChanged = order.some(({ id }, index) => id !== oldOrder[index]?.id)
  if (isChanged) send(request, CARD_EVENT.REORDER_COMPONENTS, { oldOrder, order })
}

function anchor(request: EditRequest, kind: AnchorKind): void {
  for (const component of request.components ?? []) {
    // The toggle starts from the actions as the user sees them, anchor style included, and the
    // result is stored in the blob. One event is sent for each component.
    updateBlob(request, component, 'actions', toggleAnchor(asAnchored(component), kind))
  }
}

/** Media come anchored by a style, which the first toggle is to lift. */
function asAnchored({ blob, styles }: Component) {
  // Restrictors stored in the blob are spread last and win over the style. With an anchor style
  // and no actions the result is { restrictors: { anchor: true } }; once the blob holds anchor:
  // false, that stays false although the style is still there.
  return styles?.anchor
    ? { ...blob?.actions, restrictors: { anchor: true, ...blob?.actions?.restrictors } }
    : blob?.actions
}

function updateBlob(request: EditRequest, component: Component, property: keyof ComponentBlob, value: unknown): void {
  // old is read from the stored blob, not from what the caller worked out, so it is undefined for
  // a property that was never set.
  const blob = [{ property, old: component.blob?.[property], value }]
  send(request, COMPONENT_EVENT.UPDATE, { component, changes: { blob } })
}

/** A game fills its card and has it to itself: what can't share a card with it gets a new one. */
async function addAndSelect(request: EditRequest, type: string, copies: Component[]): Promise<void> {
  if (copies.length === 0) return
  const { card } = request
  // Exclusive content is put at 0, 0 in the size of the card, whatever place and size it was
  // copied with; other copies keep their styles.
  const components = copies.map((copy) =>
    hasExclusiveContent({ components: [copy] })
      ? { ...copy, styles: { ...copy.styles, left: 0, top: 0, ...getCardSize(card) } }
      : copy,
  )
  // The test covers old and new content together: a game pasted onto a card with text gets a new
  // card, and so does text pasted onto a card with a game. An empty card takes either. On this
  // path no SELECT follows.
  if (card.components.length > 0 && hasExclusiveContent({ components: [...card.components, ...components] })) {
    return send(request, CARD_EVENT.ADD, { cardType: CARD_TYPE.TEACHER, card: { components } })
  }
  // Awaited so that the components exist before SELECT names them.
  await send(request, type, { components })
  await send(request, COMPONENT_EVENT.SELECT, { component: outermost(components) })
}
