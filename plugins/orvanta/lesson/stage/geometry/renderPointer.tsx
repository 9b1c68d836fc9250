import type { ComponentProps, ReactElement } from 'react'
import { along, arrowHead, headHalfWidthFor } from './lines.ts'
import type { Point } from './Point.ts'
import type { SvgPath } from './SvgPath.ts'

export interface PointerLook extends Omit<ComponentProps<'path'>, 'strokeWidth'> {
  strokeWidth?: number
  headHalfWidth?: number
}

/** Draws the line between a path's first two points, with a head at the second or at both, in the stroke's colour. */
export function renderPointer(path: SvgPath | string, look: PointerLook, hasTwoHeads = false): ReactElement {
  const { strokeWidth = 1, headHalfWidth = headHalfWidthFor(strokeWidth), ...attributes } = look
  const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = (String(path).match(/-?[\d.]+/g) ?? []).map(Number)
  const tail: Point = { x: x1, y: y1 }
  const head: Point = { x: x2, y: y2 }
  const { at, length } = along(tail, head)
  // The shaft ends where a head begins: it would blunt the tip, and show through a translucent head.
  const halfWidth = Math.min(headHalfWidth, Math.max(length / (hasTwoHeads ? 5 : 3), 1))
  const [from, to] = [at(hasTwoHeads ? 2 * halfWidth : 0), at(length - 2 * halfWidth)]
  const heads = arrowHead(head, tail, halfWidth)
  if (hasTwoHeads) heads.extend(arrowHead(tail, head, halfWidth))
  return (
    <g>
      <path {...attributes} d={`M${from.x} ${from.y} L${to.x} ${to.y}`} fill="none" strokeWidth={strokeWidth} />
      <path d={heads.encode()} fill={attributes.stroke} fillOpacity={attributes.strokeOpacity} />
    </g>
  )
}
