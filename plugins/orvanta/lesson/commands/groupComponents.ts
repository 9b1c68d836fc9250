import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Component, NewComponent } from '../model/Component.ts'
import { CardGroups } from '../stage/geometry/groups.ts'
import { Transform } from '../stage/geometry/Transform.ts'
import { selectionBounds } from './arrangeComponents.ts'

export const isGroup = ({ type }: Pick<Component, 'type'>): boolean => type === COMPONENT_TYPE.GROUP

/** A group over the components, and the components with the transient ids by which it names them. */
export function groupComponents(components: readonly Component[]): { group: NewComponent; members: Component[] } {
  const members = components.map((member) =>
    member.blob?.transientId ? member : { ...member, blob: { ...member.blob, transientId: generateHouseId(false) } },
  )
  const group = {
    _focusOnCreate: true,
    type: COMPONENT_TYPE.GROUP,
    styles: Transform.fromFundaraStyles(selectionBounds(members)).storedStyles,
    blob: { components: members.map(({ blob }) => blob!.transientId!) },
  }
  return { group, members }
}

/** The chosen components, each group followed by its members at any depth, and none twice. */
export function withMembers(all: readonly Component[], chosen: readonly Component[]): Component[] {
  const found = new Map<string, Component>()
  const groups = new CardGroups(all)
  const add = (component: Component): void => {
    if (found.has(component.id)) return
    found.set(component.id, component)
    if (isGroup(component)) for (const member of groups.membersOf(component)) add(member)
  }
  for (const component of chosen) add(component)
  return [...found.values()]
}

/** Those that belong to no group among them: what is selected when all of them are. */
export function outermost(components: readonly Component[]): Component[] {
  const groups = new CardGroups(components)
  const members = new Set(components.filter(isGroup).flatMap((group) => groups.membersOf(group)))
  return components.filter((component) => !members.has(component))
}
