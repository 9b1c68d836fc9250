import type { CropRect } from '#common/shell/messages.ts'
import type { Point } from '#host/types.ts'

/** In square pixels. What encloses less was a slip of the hand. */
export const CROP_AREA_TRESHOLD = 5

/** The rectangle between two points, whichever way it was dragged. */
export function draggedArea(start: Point, end: Point): CropRect {
  return {
    top: Math.min(start.y, end.y),
    left: Math.min(start.x, end.x),
    width: Math.abs(end.x - start.x),
    height: Math.abs(end.y - start.y),
  }
}

/** What is captured: the pixels at both ends of the drag belong to it. */
export function withBothEnds(area: CropRect): CropRect {
  return { ...area, width: area.width + 1, height: area.height + 1 }
}

export function isMeant({ width, height }: CropRect): boolean {
  return width * height >= CROP_AREA_TRESHOLD
}
