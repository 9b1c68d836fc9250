import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '../../model/Component.ts'
import { nameComponents } from '../../model/nameComponents.ts'
import { componentTransientId } from './connectedLines.ts'
import { type Box, boxAround } from './Point.ts'
import { transformOf } from './ShapePaths.ts'

const isGroup = ({ type }: Component) => type === COMPONENT_TYPE.GROUP

/** What the groups of a card hold. Whoever asks about several looks at the card only once. */
export class CardGroups {
  private static readonly drawn = new WeakMap<readonly Component[], CardGroups>()

  private readonly components: readonly Component[]
  private named?: Map<string | undefined, Component>

  constructor(components: readonly Component[]) {
    this.components = components
  }

  /** For views, which each draw one component of a card: once it has changed it has another list. */
  static ofDrawn(components: readonly Component[]): CardGroups {
    const known = CardGroups.drawn.get(components) ?? new CardGroups(components)
    CardGroups.drawn.set(components, known)
    return known
  }

  /** Those members of a group that are still on the card, in the group's order. */
  membersOf(group: Component): Component[] {
    this.named ??= nameComponents(this.components)
    const names = new Set(group.blob?.components)
    return [...names].flatMap((name) => this.named!.get(name) ?? []).filter(({ id }) => id !== group.id)
  }

  /**
   * The members at any depth that are no groups themselves. Each counts once, also where groups hold each other, and none
   * that was seen before.
   */
  drawnMembersOf(group: Component, seen = new Set<string>()): Component[] {
    seen.add(group.id)
    const groups = [group]
    const drawn: Component[] = []
    for (const holder of groups) {
      for (const member of this.membersOf(holder)) {
        if (seen.has(member.id)) continue
        seen.add(member.id)
        if (isGroup(member)) groups.push(member)
        else drawn.push(member)
      }
    }
    return drawn
  }

  /** The upright box around all that is seen of a group's members. */
  boundsOf(group: Component): Box & { transform: string } {
    return { ...boxAround(this.drawnMembersOf(group).flatMap((member) => transformOf(member).corners)), transform: '' }
  }

  /** A copy of a group as its members make it now: what is stored of its box may be from before they moved. */
  withBounds(group: Component): Component {
    const members = this.membersOf(group)
    if (members.length === 0) return group
    const bounds = this.boundsOf(group)
    const offsets = members.map((member) => {
      const { x, y, w, h, sx, sy, rangle } = transformOf(member)
      return { left: x - bounds.left, top: y - bounds.top, width: w, height: h, sx, sy, rangle }
    })
    return {
      ...group,
      styles: { ...group.styles, ...bounds },
      blob: { ...group.blob, components: members.map(componentTransientId), offsets },
    }
  }
}
