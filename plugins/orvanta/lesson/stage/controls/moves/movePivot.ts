import type { Component } from '../../../model/Component.ts'
import { frameOf, reframe } from '../frames.ts'
import type { InteractionContext } from '../interaction.ts'

/** Nearer than this, in card units, the pivot snaps to a side or the middle. */
const SNAP_DISTANCE = 5

/** Puts the point that a component turns about under the pointer, inside its box. The component stays where it is. */
export function movePivot({ selectedComponents, currentPointInCardSpace }: InteractionContext): Component[] {
  for (const component of selectedComponents) {
    const frame = frameOf(component)
    const { x, y } = frame.fromCard(currentPointInCardSpace)
    const origin = { x: fractionOf(x, frame.w), y: fractionOf(y, frame.h) }
    reframe(component, { left: 0, top: 0, right: frame.w, bottom: frame.h }, origin)
  }
  return selectedComponents
}

function fractionOf(place: number, length: number): number {
  const near = [0.5, 0, 1].find((fraction) => Math.abs(fraction * length - place) < SNAP_DISTANCE)
  return near ?? Math.min(1, Math.max(0, place / length))
}
