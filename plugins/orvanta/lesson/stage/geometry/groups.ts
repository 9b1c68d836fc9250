import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '../../model/Component.ts'
import { componentTransientId } from './connectedLines.ts'
import { type Box, boxAround } from './Point.ts'
import { transformOf } from './ShapePaths.ts'

/** Groups within one that are looked into. Only a script nests more, and each of thousands would go through all others. */
const MOST_WITHIN = 200

/** Those members of a group that are still on the card, in the group's order. */
export function groupMembers(
  components: readonly Component[],
  group: Component,
  find = finderAmong(components),
): Component[] {
  const names = new Set(group.blob?.components)
  return [...names].flatMap((name) => find(name) ?? []).filter(({ id }) => id !== group.id)
}

/** A placeholder stands for a selection that is being changed, and brings its own box. */
export function shouldComputeGroup(group: Component, placeholder = false): boolean {
  return !placeholder && Boolean(group.blob?.components?.length)
}

export function trimGroupTransientIds(components: readonly Component[], group: Component): string[] {
  return groupMembers(components, group).map(componentTransientId)
}

/** The upright box around all that is seen of a group's members. */
export function computeGroupBounds(components: readonly Component[], group: Component): Box & { transform: string } {
  const corners = drawnMembers(components, group).flatMap((member) => transformOf(member).corners)
  return { ...boxAround(corners), transform: '' }
}

/** Where each member lies inside the group's box. */
export function computeGroupOffsets(
  components: readonly Component[],
  group: Component,
  { left, top } = computeGroupBounds(components, group),
) {
  return groupMembers(components, group).map((member) => {
    const { x, y, w, h, sx, sy, rangle } = transformOf(member)
    return { left: x - left, top: y - top, width: w, height: h, sx, sy, rangle }
  })
}

/** A copy of a group as its members make it now: what is stored of its box may be from before they moved. */
export function withGroupBounds(components: readonly Component[], group: Component): Component {
  const members = trimGroupTransientIds(components, group)
  if (members.length === 0) return group
  const bounds = computeGroupBounds(components, group)
  return {
    ...group,
    styles: { ...group.styles, ...bounds },
    blob: { ...group.blob, components: members, offsets: computeGroupOffsets(components, group, bounds) },
  }
}

/**
 * The members at any depth that are no groups themselves. Each counts once, also where groups hold each other, and none
 * that was seen before.
 */
export function drawnMembers(
  components: readonly Component[],
  group: Component,
  seen = new Set<string>(),
  find = finderAmong(components),
): Component[] {
  seen.add(group.id)
  const groups = [group]
  const drawn: Component[] = []
  for (const holder of groups) {
    for (const member of groupMembers(components, holder, find)) {
      const isGroup = member.type === COMPONENT_TYPE.GROUP
      if (seen.has(member.id) || (isGroup && groups.length >= MOST_WITHIN)) continue
      seen.add(member.id)
      if (isGroup) groups.push(member)
      else drawn.push(member)
    }
  }
  return drawn
}

/** Goes through the components once, however many names are looked up. */
export function finderAmong(components: readonly Component[]) {
  const named = new Map<string | undefined, Component>()
  for (const component of components) {
    for (const name of [component.blob?.transientId, component.id]) if (!named.has(name)) named.set(name, component)
  }
  return (name: string) => named.get(name)
}
