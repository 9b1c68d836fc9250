import type { WindowSize } from '#common/shell/messages.ts'
import { EXPANDED_SIZE } from '#common/shell/wheel/sizes.ts'
import type { Point, Rect } from '#host/types.ts'

/**
 * The wheel's place at a new size. Where no place is given (0 counts as none) it keeps its horizontal centre and its
 * bottom edge. Nothing comes back when the numbers give no place.
 */
export function resizeWheel(wheel: Rect, size?: WindowSize, position?: Partial<Point>): Rect | undefined {
  const [width, height] = size ?? [Number.NaN, Number.NaN]
  const x = position?.x || wheel.x - (width - wheel.width) / 2
  const y = position?.y || wheel.y - (height - wheel.height)
  const bounds = { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) }
  return Object.values(bounds).every(Number.isFinite) ? bounds : undefined
}

/** The wheel's place while a finger drags it. */
export function moveWheel(size?: WindowSize, position?: Partial<Point>): Rect {
  const whole = (value: number | undefined, otherwise: number) =>
    value !== undefined && Number.isFinite(value) ? Math.round(value) : otherwise
  return {
    x: whole(position?.x, 0),
    y: whole(position?.y, 0),
    width: whole(size?.[0], EXPANDED_SIZE),
    height: whole(size?.[1], EXPANDED_SIZE),
  }
}
