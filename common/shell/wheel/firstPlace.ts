import type { Point, Rect } from '#host/types.ts'
import { COLLAPSED_SIZE, EXPANDED_SIZE } from './sizes.ts'

/**
 * Where the hub stands at first, near the bottom right. Its ring reaches over the taskbar; on a screen without one the
 * hub stands higher, or the lowest sectors would lie outside.
 */
export function firstPlace({ bounds, workArea }: { bounds: Rect; workArea: Rect }): Point {
  const belowHub = (EXPANDED_SIZE - COLLAPSED_SIZE) / 2 + COLLAPSED_SIZE
  return {
    x: bounds.x + Math.round(workArea.width - 0.75 * EXPANDED_SIZE),
    y: bounds.y + Math.round(Math.min(workArea.height - 0.5 * EXPANDED_SIZE, bounds.height - belowHub)),
  }
}
