import type { Edges } from '#foundation/utils/geometry.ts'
import type { Component } from '../../model/Component.ts'
import type { Point } from '../geometry/Point.ts'
import { transformOf } from '../geometry/ShapePaths.ts'
import { Transform } from '../geometry/Transform.ts'

/** A component's box as it is seen: turned, but never flipped, so that its left handle is always on its left. */
export function frameOf(component: Component): Transform {
  const transform = transformOf(component)
  return mirrorOrigin(transform, transform).scale(1, 1)
}

/**
 * Gives a copy a new origin and rectangle in the coordinates of its present frame, which run along its turned sides. What
 * stays of it doesn't move on the card.
 */
export function reframe(component: Component, { left, top, right, bottom }: Edges, origin?: Point): void {
  const transform = transformOf(component)
  const frame = frameOf(component)
  const [w, h] = [right - left, bottom - top]
  const { x: ox, y: oy } = origin ?? { x: frame.ox, y: frame.oy }
  const pivot = frame.toCard({ x: left + ox * w, y: top + oy * h })
  const placed = new Transform({ ...transform, x: pivot.x - ox * w, y: pivot.y - oy * h, w, h, ox, oy })
  writeBox(component, mirrorOrigin(placed, transform))
}

/** Stores a box in a copy's styles, and of it only what has changed. */
export function writeBox(component: Component, box: Transform): void {
  const before: Record<string, unknown> = transformOf(component).storedStyles
  for (const [name, value] of Object.entries(box.storedStyles)) {
    if (value !== before[name]) component.styles[name] = value
  }
}

/** The frame in the stage's pixels. It fails, naming the control, for what is no component. */
export function controlBox(name: string, model: Component | undefined, scaleFactor: number): Transform {
  if (!model?.styles) throw new TypeError(`${name} needs a card component model to function`)
  const frame = frameOf(model)
  const [x, y, w, h] = [frame.x, frame.y, frame.w, frame.h].map((length) => length * scaleFactor)
  return new Transform({ ...frame, x, y, w, h })
}

/** What a control hands its anchors: they are drawn inside the box's own group. */
export function regionOf(box: Transform): Transform {
  return new Transform({ ...box, x: 0, y: 0, rangle: 0 })
}

/** A box is flipped about its origin, which moves it unless that is its middle. This is its own inverse. */
function mirrorOrigin(box: Transform, { sx, sy }: Transform): Transform {
  const across = sx < 0 && { x: box.x + (2 * box.ox - 1) * box.w, ox: 1 - box.ox }
  const down = sy < 0 && { y: box.y + (2 * box.oy - 1) * box.h, oy: 1 - box.oy }
  return new Transform({ ...box, ...across, ...down })
}
