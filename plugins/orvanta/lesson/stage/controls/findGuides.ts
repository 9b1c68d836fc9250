/*
 * Turns each component's upright box, and the card itself, into snapping lines. `guidesOf` serves
 * both axes: the first pair of numbers gives the positions, the second how far each line reaches
 * along the other axis.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import type { Component } from '../../model/Component.ts'
import type { Box } from '../geometry/Point.ts'
import { boundingBox } from './boundingBox.ts'
import type { Guide, Guides } from './interaction.ts'

/** The edges and centres of the card and of the components that stay where they are. */
export function findGuides(components: readonly Component[], card: Size): Required<Guides> {
  const boxes: [string, Box][] = components.map((component) => [component.id, boundingBox(component)])
  boxes.push(['card', { left: 0, top: 0, ...card }])
  return {
    xGuides: boxes.flatMap(([id, box]) => guidesOf(id, box.left, box.width, box.top, box.height)),
    yGuides: boxes.flatMap(([id, box]) => guidesOf(id, box.top, box.height, box.left, box.width)),
  }
}

function guidesOf(source: string, start: number, span: number, from: number, length: number): Guide[] {
  // A box at 100 that is 50 wide gives 100, 125 and 150, with only 125 `inner`.
  return [0, 0.5, 1].map((at) => ({ source, value: start + at * span, inner: at === 0.5, from, to: from + length }))
}
