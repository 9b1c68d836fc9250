import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { Component, ComponentStyles } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'
import { boxAround, type Point } from './Point.ts'
import { localEnds, ShapePaths, transformOf } from './ShapePaths.ts'
import type { SvgPath } from './SvgPath.ts'
import { readEnds, type Transform } from './Transform.ts'

/** The name by which lines and groups refer to a component. */
export function componentTransientId(component: Component): string {
  return component.blob?.transientId || component.id
}

/** Writes that name into the blob. For copies only. */
export function setComponentTransientId(component: Component, id = componentTransientId(component)): void {
  component.blob = { ...component.blob, transientId: id }
}

export function findConnectedLineComponents(components: readonly Component[]): Component[] {
  return components.filter(({ blob }) => blob?.joinHead || blob?.joinTail)
}

/** The lines that are joined to a shape. */
export function findConnectedComponents(shape: Component, components: readonly Component[]): Component[] {
  const name = componentTransientId(shape)
  return findConnectedLineComponents(components).filter(({ blob }) => blob.joinHead === name || blob.joinTail === name)
}

/** Where a shape's vertices are seen on the card, in the order by which lines are joined to them. */
export function shapeVertices(shape: Component): Point[] {
  const transform = transformOf(shape)
  return ShapePaths.fromFundaraModel(shape).vertices((vertex) => transform.toCard(vertex))
}

/** Puts one end of a line on a vertex, in the given styles themselves. */
export function componentUpdateConnectedLine(
  styles: ComponentStyles,
  index: number | undefined,
  path: SvgPath,
  transform: Transform,
  isHead = true,
): void {
  const vertex = index === undefined ? undefined : path.getVertex(index)
  if (!vertex) return
  const [x, y] = transform.positionPoint(vertex.x, vertex.y)
  Object.assign(styles, isHead ? { x2: x, y2: y } : { x1: x, y1: y })
  Object.assign(styles, boxAround(readEnds(styles) ?? [{ x, y }]))
}

/** Has the ends that are joined to a shape follow it, in the given line itself: hand in a copy. */
export function componentUpdateConnectedLines(line: Component, shape: Component): void {
  const transform = transformOf(shape)
  const flip = { horizontally: transform.sx < 0, vertically: transform.sy < 0 }
  const origin = { x: transform.ox * transform.w, y: transform.oy * transform.h }
  const path = ShapePaths.fromFundaraModel(shape).destructiveFlip(flip, origin)
  const name = componentTransientId(shape)
  const { joinHead, joinHeadVert, joinTail, joinTailVert } = line.blob

  function follow(index: number | undefined, isHead: boolean): void {
    if (!path.getVertex(index ?? -1)) return
    Object.assign(line.styles, asItIsSeen(line))
    componentUpdateConnectedLine(line.styles, index, path, transform, isHead)
  }
  if (joinHead === name) follow(joinHeadVert, true)
  if (joinTail === name) follow(joinTailVert, false)
}

/** Styles that say by its ends alone where a line is seen, which may have been nudged, turned or flipped. */
export function asItIsSeen(line: Component): ComponentStyles {
  const transform = transformOf(line)
  const [tail, head] = localEnds(line).map((end) => transform.toCard(end)) as [Point, Point]
  const upright = line.styles.transform ? { transform: '' } : {}
  return { x1: tail.x, y1: tail.y, x2: head.x, y2: head.y, ...boxAround([tail, head]), ...upright }
}

/** Copies of the lines that are joined to moved shapes, each once, with both of its ends where they now belong. */
export function applyUpdateToConnectedLines(
  shapes: readonly Component[],
  components: readonly Component[],
): Component[] {
  const copies = new Map<Component, Component>()
  const lines = findConnectedLineComponents(components)
  for (const shape of shapes) {
    for (const line of findConnectedComponents(shape, lines)) {
      const copy = copies.get(line) ?? deepcopy(line)
      componentUpdateConnectedLines(copy, shape)
      copies.set(line, copy)
    }
  }
  return [...copies.values()]
}

/** A moved line takes the shapes along that it is joined to. They are added to the two given lists. */
export function applyUpdateToAttachedShapes(
  card: Pick<Card, 'components'>,
  selectedComponents: Component[],
  movingComponents: Component[],
) {
  const joined = new Set(movingComponents.flatMap(({ blob }) => [blob?.joinHead, blob?.joinTail]))
  const moving = new Set(movingComponents.map(({ id }) => id))
  for (const component of card.components ?? []) {
    if (!joined.has(componentTransientId(component)) || moving.has(component.id)) continue
    const copy = deepcopy(component)
    setComponentTransientId(copy)
    selectedComponents.push(component)
    movingComponents.push(copy)
  }
  return { selectedComponents, movingComponents }
}
