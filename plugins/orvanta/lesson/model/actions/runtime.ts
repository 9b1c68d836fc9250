/*
 * Gives other code one way to read and build a component's actions. The getters accept missing
 * records and turn a single operation or a list into a list, so callers can loop without checks.
 * The op functions build operation records, and the setters put them into a runtime record that is
 * being assembled. Operations name components by target id, not by component id, and the lookup
 * that leads back to the component is here too.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import type { ComponentActions, Length, NewComponent, Restrictors, RuntimeOperation, Trigger } from '../Component.ts'
import type { NewCard } from '../Lesson.ts'

// Stored lessons hold the values of these five tables.
export const COMPONENT_OPERATION = namesOf('HIDE', 'SHOW', 'MOVE', 'CLONE', 'REORDER', 'NAVIGATE', 'PLAYSOUND')
export const COMPONENT_ORDER = namesOf('SEND_TO_BACK', 'SEND_BACKWARDS', 'SEND_TO_FRONT', 'SEND_FORWARDS')
export const COMPONENT_TRIGGER = namesOf('CLICK', 'DRAG')
export const CARD_NAVIGATION = namesOf('FIRST', 'LAST', 'PREV', 'NEXT', 'CARD')
/** @public */
export const COMPONENT_RESTRICTOR = {
  ANCHOR: 'anchor',
  ANCHOR_MOVE: 'anchorMove',
  ANCHOR_RESIZE: 'anchorResize',
  ANCHOR_ROTATE: 'anchorRotate',
  AXISX: 'axisX',
  AXISY: 'axisY',
  SNAP_TO_GRID: 'snapToGrid',
} as const

/**
 * The axis and grid restrictors are not among these, so they do not make a component count as
 * anchored.
 */
export const ANCHORS = ['anchor', 'anchorMove', 'anchorResize', 'anchorRotate'] as const

export type OneOrMore<Item> = Item | readonly Item[]
type Runtime = ComponentActions | undefined

/**
 * listOf(null) gives [], listOf('a') gives ['a'] and listOf(['a', null]) gives ['a']. The result
 * is a new array, so adding to it leaves the stored one alone.
 */
export function listOf<Item>(items: OneOrMore<Item> | null | undefined): Item[] {
  return [items ?? []].flat().filter((item) => item !== null) as Item[]
}

/**
 * Without stored actions this is a new empty record that is not attached to the component, so
 * writing to it has no effect there.
 */
export const getRuntime = (component: NewComponent | undefined): ComponentActions => component?.blob?.actions ?? {}
export const getRestrictors = (runtime: Runtime): Restrictors => runtime?.restrictors ?? {}
export const getOnPresenterPlay = (runtime: Runtime) => listOf(runtime?.play)
export const getOnBuilderPlay = (runtime: Runtime) => listOf(runtime?.builderPlay)
export const getTriggerType = (runtime: Runtime) => runtime?.trigger?.type
export const getTriggerTarget = (runtime: Runtime) => runtime?.trigger?.target
export const hasTrigger = (component: NewComponent) => Boolean(getTriggerType(getRuntime(component)))
export const getOnStart = (runtime: Runtime) => listOf(runtime?.trigger?.start)
export const getOnSuccess = (runtime: Runtime) => listOf(runtime?.trigger?.success)
export const getOnFailure = (runtime: Runtime) => listOf(runtime?.trigger?.failure)

export const hasAnchor = (runtime: Runtime) => Boolean(runtime?.restrictors?.anchor)
/** @public */
export const hasAnchorMove = (runtime: Runtime) => Boolean(runtime?.restrictors?.anchorMove)
/** @public */
export const hasAnchorResize = (runtime: Runtime) => Boolean(runtime?.restrictors?.anchorResize)
/** @public */
export const hasAnchorRotate = (runtime: Runtime) => Boolean(runtime?.restrictors?.anchorRotate)

/** The teacher has anchored it, wholly or in one way. */
export function shouldHaveAnchor(component: NewComponent | undefined): boolean {
  const restrictors = getRestrictors(getRuntime(component))
  return ANCHORS.some((anchor) => restrictors[anchor])
}

/** Like the other setters it changes the record itself, and nothing in it: give it a shallow copy of a component's. */
export function setRestrictor<Kind extends keyof Restrictors>(
  runtime: ComponentActions,
  kind: Kind,
  value: Restrictors[Kind],
): void {
  // A new record replaces the old one, because a shallow copy still shares its restrictors with
  // the component.
  runtime.restrictors = { ...runtime.restrictors, [kind]: value }
}

export function setOnPresenterPlay(runtime: ComponentActions, operations: OneOrMore<RuntimeOperation>): void {
  runtime.play = listOf(operations)
}

export function setOnBuilderPlay(runtime: ComponentActions, operations: OneOrMore<RuntimeOperation>): void {
  runtime.builderPlay = listOf(operations)
}

export function setOnClick(runtime: ComponentActions, operations: OneOrMore<RuntimeOperation>): void {
  // The trigger is replaced as a whole. There is room for one, so a click displaces an earlier
  // drag together with its drop target.
  runtime.trigger = { type: COMPONENT_TRIGGER.CLICK, success: listOf(operations) }
}

export function setOnDrag(
  runtime: ComponentActions,
  target: string | null | undefined,
  operations: Pick<Trigger, 'start' | 'success' | 'failure'>,
): void {
  // Spreading null, undefined or an empty string adds no key, so a drag without a drop target has
  // no target field at all.
  runtime.trigger = { type: COMPONENT_TRIGGER.DRAG, ...(target && { target }), ...operations }
}

const onTargets =
  (type: string) =>
  (targets: OneOrMore<string>): RuntimeOperation => ({ type, target: listOf(targets) })

export const opHide = onTargets(COMPONENT_OPERATION.HIDE)
export const opShow = onTargets(COMPONENT_OPERATION.SHOW)
export const opClone = onTargets(COMPONENT_OPERATION.CLONE)

export function opMove(target: OneOrMore<string>, left: Length | undefined, top: Length | undefined): RuntimeOperation {
  return { type: COMPONENT_OPERATION.MOVE, target: listOf(target), left, top }
}

export function opReorder(targets: OneOrMore<string>, order: string | undefined): RuntimeOperation {
  return { type: COMPONENT_OPERATION.REORDER, target: listOf(targets), order }
}

export function opNavigate(nav: string | undefined, cardId?: string): RuntimeOperation {
  return { type: COMPONENT_OPERATION.NAVIGATE, nav, cardId }
}

export function opPlaySound(url: string): RuntimeOperation {
  return { type: COMPONENT_OPERATION.PLAYSOUND, url }
}

export function findByTargetId<Found extends NewComponent>(
  components: readonly Found[] | undefined,
  targetId: string | undefined,
): Found | undefined {
  // Without this check an undefined id would equal the missing target id of the first component
  // that has none, and that one would be returned.
  return targetId ? components?.find(({ blob }) => blob?.targetId === targetId) : undefined
}

export function getCardTargetId(card: NewCard | undefined): string | undefined {
  // A target id stored in the styles wins over the derived one. A card with neither that nor an id
  // yields undefined.
  return card?.styles?.targetId ?? (card?.id && createTargetId(card.id))
}

/** Every page and the server come to the same target id, so nobody has to send it. */
export function createTargetId(cardId: string): string {
  // The card with the id 42 gets card-42.
  return `card-${cardId}`
}
