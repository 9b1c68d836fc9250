import type { Component } from '../../model/Component.ts'
import { type Box, boxAround, type Point } from '../geometry/Point.ts'
import { transformOf } from '../geometry/ShapePaths.ts'

export interface BoundingBox extends Box {
  right: number
  bottom: number
  /** Halfway across. */
  center: number
  /** Halfway down. */
  middle: number
}

/** The upright box around all that is seen of a component, however it is turned. */
export function boundingBox(component: Component): BoundingBox {
  const box = boxAround(transformOf(component).corners)
  const { left, top, width, height } = box
  return { ...box, right: left + width, bottom: top + height, center: left + width / 2, middle: top + height / 2 }
}

export function boxHolds({ left, top, width, height }: Box, { x, y }: Point): boolean {
  return x >= left && x <= left + width && y >= top && y <= top + height
}

/** Whether they share more than an edge. */
export function boxesMeet(a: Box, b: Box): boolean {
  const across = a.left < b.left + b.width && b.left < a.left + a.width
  return across && a.top < b.top + b.height && b.top < a.top + a.height
}
