import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { isGroup, outermost } from '../../commands/groupComponents.ts'
import type { Component, Restrictors } from '../../model/Component.ts'
import { componentTransientId } from '../geometry/connectedLines.ts'
import { CardGroups } from '../geometry/groups.ts'
import { ShapePaths } from '../geometry/ShapePaths.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { restrictorsOf } from './cardInteractions.ts'

/** The id of the group that stands for several selected components. No card holds it. */
export const SELECTION_ID = 'selection'

/** A component with the box that it is seen in: a group's lies around its members, and one without a size fills the card. */
export function asShown(component: Component, components: readonly Component[], card: Size): Component {
  if (isGroup(component)) return CardGroups.ofDrawn(components).withBounds(component)
  const { styles = {}, blob = {} } = component
  const [width, height] = [toPixels(styles.width), toPixels(styles.height)]
  const isSized = (width !== undefined && height !== undefined) || ShapePaths.isOpenShape(component)
  if (isSized && component.blob) return component
  return { ...component, blob, styles: { ...styles, width: width ?? card.width, height: height ?? card.height } }
}

/** The one component whose frame is shown for a selection. What one of several mustn't do, they don't do together. */
export function selectionFrame(
  selected: readonly Component[],
  components: readonly Component[],
): Component | undefined {
  if (selected.length <= 1) return selected[0]
  const limits = selected.flatMap((component) => Object.entries(restrictorsOf(component)).filter(([, value]) => value))
  const restrictors: Restrictors = Object.fromEntries(limits)
  const blob = { components: selected.map(componentTransientId), actions: { restrictors } }
  const group = { id: SELECTION_ID, type: COMPONENT_TYPE.GROUP, styles: {}, blob }
  return { ...group, styles: { ...new CardGroups(components).boundsOf(group) } }
}

/** What a press on each member selects: the outermost group that holds it, and of several the one with most members. */
export function outermostGroups(components: readonly Component[]): Map<string, Component> {
  const held = new CardGroups(components)
  const groups = outermost(components).filter(isGroup)
  groups.reverse().sort((a, b) => held.membersOf(b).length - held.membersOf(a).length)
  const seen = new Set<string>()
  return new Map(groups.flatMap((group) => held.drawnMembersOf(group, seen).map(({ id }) => [id, group] as const)))
}
