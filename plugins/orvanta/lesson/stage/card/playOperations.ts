import { isGroup, withMembers } from '../../commands/groupComponents.ts'
import {
  COMPONENT_OPERATION,
  getOnBuilderPlay,
  getOnPresenterPlay,
  getRuntime,
  listOf,
} from '../../model/actions/runtime.ts'
import type { Component, RuntimeOperation } from '../../model/Component.ts'
import { CARD_VIEW_MODE, type CardMode } from './modes.ts'

const { PRESENTER, PRESENTER_THUMB, SCREEN_CAPTURE, LEARNER, BUILDER, PLANNER_THUMB } = CARD_VIEW_MODE
const PRESENTING: CardMode[] = [PRESENTER, PRESENTER_THUMB, SCREEN_CAPTURE, LEARNER]
const BUILDING: CardMode[] = [BUILDER, PLANNER_THUMB]

/**
 * Only a press leads to another card, and only a drag clones. Two cards that led to each other as soon as they are shown would
 * have their page go to and fro for good, and clones would fill a card by being looked at.
 */
const NEVER_BY_ITSELF: string[] = [COMPONENT_OPERATION.NAVIGATE, COMPONENT_OPERATION.CLONE]

/** What a card's components do when it is shown in a mode. */
export function playOperations(components: readonly Component[], mode: CardMode): RuntimeOperation[] {
  const getOnPlay = PRESENTING.includes(mode) ? getOnPresenterPlay : BUILDING.includes(mode) && getOnBuilderPlay
  if (!getOnPlay) return []
  const operations: (RuntimeOperation | null)[] = components.flatMap((one) => getOnPlay(getRuntime(one)))
  const isSound = (one: RuntimeOperation | null): one is RuntimeOperation =>
    one !== null && !NEVER_BY_ITSELF.includes(one.type)
  return operations.filter(isSound)
}

/** The components that are seen, the lowest first. The operations count as done; the builder also shows what is hidden. */
export function seenComponents(
  components: readonly Component[],
  mode: CardMode,
  operations: readonly RuntimeOperation[],
): Component[] {
  const hidden = new Map<string | undefined, boolean>()
  for (const { type, target } of operations) {
    if (type !== COMPONENT_OPERATION.HIDE && type !== COMPONENT_OPERATION.SHOW) continue
    for (const targetId of listOf(target)) hidden.set(targetId, type === COMPONENT_OPERATION.HIDE)
  }
  const isHidden = ({ blob, styles }: Component) => hidden.get(blob?.targetId) ?? styles?.visibility === 'hidden'
  // A group draws nothing itself: it is hidden by its members.
  const withHiddenGroups = new Set(withMembers(components, components.filter(isGroup).filter(isHidden)))
  return components
    .filter((component) => mode === BUILDER || !(isHidden(component) || withHiddenGroups.has(component)))
    .sort((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
}
