import { through } from './outlines.ts'
import type { Point } from './Point.ts'
import { SvgPath } from './SvgPath.ts'

export interface LineOptions {
  /** A band that can be filled, in place of a stroke. */
  closed?: boolean
  thickness?: number
  headHalfWidth?: number
}

export const hline = (x: number, y: number, w: number): SvgPath => line(x, y, x + w, y)

export const vline = (x: number, y: number, h: number): SvgPath => line(x, y, x, y + h)

export function line(x1: number, y1: number, x2: number, y2: number, options: LineOptions = {}): SvgPath {
  if (!options.closed) return new SvgPath().M(x1, y1).L(x2, y2)
  const { at, length } = along({ x: x1, y: y1 }, { x: x2, y: y2 })
  const half = (options.thickness ?? 1) / 2
  return through([at(0, half), at(length, half), at(length, -half), at(0, -half)], true)
}

/** A line with a head at its second end. Its first two vertices are its ends. */
export function pointer(x1: number, y1: number, x2: number, y2: number, options: LineOptions = {}): SvgPath {
  return line(x1, y1, x2, y2, options).extend(arrowHead({ x: x2, y: y2 }, { x: x1, y: y1 }, options.headHalfWidth))
}

export function dualPointer(x1: number, y1: number, x2: number, y2: number, options: LineOptions = {}): SvgPath {
  return pointer(x1, y1, x2, y2, options).extend(arrowHead({ x: x1, y: y1 }, { x: x2, y: y2 }, options.headHalfWidth))
}

export const headHalfWidthFor = (strokeWidth: number): number => strokeWidth + Math.max(8 - (7 * strokeWidth) / 8, 3)

/** A head is twice as long as it is wide on each side. */
export function arrowHead(tip: Point, from: Point, halfWidth = 8): SvgPath {
  const { at } = along(tip, from)
  return through([at(2 * halfWidth, halfWidth), tip, at(2 * halfWidth, -halfWidth)], true)
}

/** Finds points by how far they lie along a line and beside it. A line of length 0 counts as a horizontal one. */
export function along(from: Point, to: Point) {
  const length = Math.hypot(to.x - from.x, to.y - from.y)
  const [dx, dy] = length > 0 ? [(to.x - from.x) / length, (to.y - from.y) / length] : [1, 0]
  const at = (ahead: number, beside = 0): Point => ({
    x: from.x + dx * ahead - dy * beside,
    y: from.y + dy * ahead + dx * beside,
  })
  return { at, length }
}
