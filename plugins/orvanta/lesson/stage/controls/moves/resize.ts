import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Edges } from '#foundation/utils/geometry.ts'
import type { Component } from '../../../model/Component.ts'
import { stretch } from '../../geometry/Point.ts'
import { freedomsOf } from '../cardInteractions.ts'
import { frameOf, reframe } from '../frames.ts'
import type { InteractionContext, MoveFunction } from '../interaction.ts'

/** Where a handle sits along one side of its frame: at the start, in the middle or at the end. */
type Place = 0 | 0.5 | 1

export type Handle = readonly [across: Place, down: Place]

export const HANDLES = {
  LC: [0, 0.5],
  RC: [1, 0.5],
  TC: [0.5, 0],
  BC: [0.5, 1],
  TL: [0, 0],
  TR: [1, 0],
  BL: [0, 1],
  BR: [1, 1],
} as const satisfies Record<string, Handle>

export type HandleName = keyof typeof HANDLES

const LEAST_SIZE = 10

/** The move function of a handle: the opposite side stays where it is, and a corner keeps a picture's ratio. */
export function resizeBy(handle: Handle): MoveFunction {
  return (context) => {
    for (const component of context.selectedComponents) {
      if (!freedomsOf(component, context.inBuilder).resize) continue
      const keepsRatio = component.type === COMPONENT_TYPE.IMAGE && !handle.includes(0.5)
      reframe(component, draggedEdges(component, handle, context, keepsRatio))
    }
    return context.selectedComponents
  }
}

/** The rectangle that dragging a handle makes of a component's frame. */
export function draggedEdges(
  component: Component,
  [across, down]: Handle,
  { startPointInCardSpace, currentPointInCardSpace }: InteractionContext,
  keepsRatio = false,
): Edges {
  const frame = frameOf(component)
  const [from, to] = [frame.fromCard(startPointInCardSpace), frame.fromCard(currentPointInCardSpace)]
  const pulled = (length: number, place: Place, way: number) =>
    place === 0.5 ? length : Math.max(LEAST_SIZE, length + (place ? way : -way))
  let [w, h] = [pulled(frame.w, across, to.x - from.x), pulled(frame.h, down, to.y - from.y)]
  if (keepsRatio) {
    const factor = Math.max(stretch(frame.w, w), stretch(frame.h, h))
    w = frame.w * factor
    h = frame.h * factor
  }
  const [left, top] = [across === 0 ? frame.w - w : 0, down === 0 ? frame.h - h : 0]
  return { left, top, right: left + w, bottom: top + h }
}
