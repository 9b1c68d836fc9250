import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Point } from '#lesson/model/Component.ts'

const { WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS

/** The style of an element at a place, which is counted from the middle of the canvas. */
export function onCanvas({ x, y }: Point): { left: number; top: number } {
  return { left: x + WIDTH_D2, top: y + HEIGHT_D2 }
}
