import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import { isGroup } from '../../commands/groupComponents.ts'
import type { Component } from '../../model/Component.ts'
import { applyUpdateToConnectedLines, componentTransientId } from '../geometry/connectedLines.ts'
import { CardGroups } from '../geometry/groups.ts'
import { type Point, stretch } from '../geometry/Point.ts'
import { ShapePaths, transformOf } from '../geometry/ShapePaths.ts'
import { Transform } from '../geometry/Transform.ts'
import { writeBox } from './frames.ts'
import { endsOf, LINE_ENDS, part, setEnds, verticesOrNone } from './moves/moveLineEnd.ts'

export interface GroupInteraction {
  /** As they were. */
  selectedComponents: Component[]
  /** As they are to be, in the same order. */
  movingComponents: Component[]
}

/**
 * All that a change of some components' boxes comes to: a group takes its members along, lines follow the shapes that
 * they are joined to, and a line that has left its shape is parted from it. No given record is changed.
 */
export function computeGroupInteraction(
  card: { components?: readonly Component[] },
  selected: readonly Component[],
  changed: readonly Component[],
): GroupInteraction {
  const components = card.components ?? []
  const before = new Map([...components, ...selected].map((component) => [component.id, component]))
  const after = new Map(changed.filter(({ id }) => before.has(id)).map((copy) => [copy.id, deepcopy(copy)]))
  const present = () => components.map((component) => after.get(component.id) ?? component)

  const groups = [...after.values()].filter(isGroup)
  const held = new CardGroups(components)
  for (const group of groups) {
    const from = Transform.fromFundaraStyles(held.boundsOf(group))
    const to = changedAlike(from, transformOf(before.get(group.id)!), transformOf(group))
    for (const member of held.drawnMembersOf(group)) after.set(member.id, carried(member, from, to))
  }

  const shapes = [...after.values()].filter((shape) => shape.type === COMPONENT_TYPE.SHAPE && isWhole(shape))
  for (const line of applyUpdateToConnectedLines(shapes, present())) after.set(line.id, line)
  const changedCard = present()
  const changedGroups = new CardGroups(changedCard)
  for (const line of after.values()) partLooseEnds(line, changedCard)
  for (const group of groups) writeBox(group, Transform.fromFundaraStyles(changedGroups.boundsOf(group)))

  return { selectedComponents: [...after.keys()].map((id) => before.get(id)!), movingComponents: [...after.values()] }
}

const isWhole = (shape: Component) => verticesOrNone(shape).length > 0

/** What was done to a group's stored box, which may be out of date, done to the box that its members really fill. */
function changedAlike(real: Transform, stored: Transform, changed: Transform): Transform {
  return new Transform({
    x: real.x + changed.x - stored.x,
    y: real.y + changed.y - stored.y,
    w: real.w * stretch(stored.w, changed.w),
    h: real.h * stretch(stored.h, changed.h),
    sx: changed.sx * stored.sx,
    sy: changed.sy * stored.sy,
    rangle: changed.rangle - stored.rangle,
  })
}

/** A copy of a member where it comes to lie when its group's upright box becomes another. */
function carried(member: Component, from: Transform, to: Transform): Component {
  const copy = deepcopy(member)
  const [across, down] = [stretch(from.w, to.w), stretch(from.h, to.h)]
  const carry = ({ x, y }: Point) => to.toCard({ x: (x - from.x) * across, y: (y - from.y) * down })
  if (ShapePaths.isOpenShape(member)) {
    const [tail, head] = endsOf(member)
    setEnds(copy, carry(tail), carry(head))
    return copy
  }

  const box = transformOf(member)
  const middleOf = (transform: Transform) => transform.toCard({ x: transform.w / 2, y: transform.h / 2 })
  const [cos, sin] = [Math.cos(box.rangle), Math.sin(box.rangle)]
  const next = new Transform({
    ...box,
    w: box.w * Math.hypot(cos * across, sin * down),
    h: box.h * Math.hypot(sin * across, cos * down),
    sx: box.sx * to.sx,
    sy: box.sy * to.sy,
    // In a mirror a turn goes the other way.
    rangle: box.rangle * Math.sign(to.sx * to.sy),
  }).rotate(to.rangle)
  const [goal, reached] = [carry(middleOf(box)), middleOf(next)]
  writeBox(copy, new Transform({ ...next, x: next.x + goal.x - reached.x, y: next.y + goal.y - reached.y }))
  return copy
}

function partLooseEnds(line: Component, components: readonly Component[]): void {
  for (const [index, end] of LINE_ENDS.entries()) {
    const name = line.blob?.[`join${end}`]
    const shape = name ? components.find((component) => componentTransientId(component) === name) : undefined
    const vertex = shape && verticesOrNone(shape)[line.blob[`join${end}Vert`] ?? -1]
    const place = vertex && endsOf(line)[index]
    if (vertex && place && Math.hypot(vertex.x - place.x, vertex.y - place.y) > 0.5) part(line, end)
  }
}
