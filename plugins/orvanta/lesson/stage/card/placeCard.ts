import type { Size } from '#foundation/utils/geometry.ts'
import type { Box, Point } from '../geometry/Point.ts'

/** A zoom, and what is to stay in sight at it. */
export interface CardZoom {
  scale?: number
  focus?: Box
}

export function scaleToFit(card: Size, box: Size): number {
  return Math.max(0, Math.min(box.width / card.width, box.height / card.height)) || 0
}

/** Where the top left corner of a scaled card lies in its box: the card is centred, as far as its focus stays in sight. */
export function placeCard(card: Size, box: Size, scale: number, focus?: Box): Point {
  function place(side: 'width' | 'height', edge: 'left' | 'top'): number {
    const centred = (box[side] - card[side] * scale) / 2
    if (!focus) return centred
    const [start, length] = [focus[edge] * scale, focus[side] * scale]
    if (length > box[side]) return (box[side] - length) / 2 - start
    return Math.min(Math.max(centred, -start), box[side] - start - length)
  }
  return { x: place('width', 'left'), y: place('height', 'top') }
}
