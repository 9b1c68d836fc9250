import type { Point } from '../../model/Component.ts'

export type { Point }

/** An upright rectangle in card pixels. */
export interface Box {
  left: number
  top: number
  width: number
  height: number
}

/** The smallest box that holds the points; without any, an empty one at the origin. */
export function boxAround(points: readonly Point[]): Box {
  if (points.length === 0) return { left: 0, top: 0, width: 0, height: 0 }
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y } of points) {
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x)
    bottom = Math.max(bottom, y)
  }
  return { left, top, width: right - left, height: bottom - top }
}

/** The factor that makes one length of another. What has no extent can't be stretched. */
export const stretch = (from: number, to: number): number => (from > 0 ? to / from : 1)
