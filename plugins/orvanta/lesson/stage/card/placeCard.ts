import type { Size } from '#foundation/utils/geometry.ts'
import type { Box, Point } from '../geometry/Point.ts'

/** A zoom, and what is to stay in sight at it. */
export interface CardZoom {
  scale?: number
  focus?: Box
  /** What is to lie in the middle; without it the card's own middle. */
  middle?: Point
  /** Moves the view, in pixels of the page, where not all of the card is in sight. */
  move?(dx: number, dy: number): void
}

export function scaleToFit(card: Size, box: Size): number {
  return Math.max(0, Math.min(box.width / card.width, box.height / card.height)) || 0
}

/** Where the top left corner of a scaled card lies in its box, for the view's middle as far as its focus stays in sight. */
export function placeCard(card: Size, box: Size, scale: number, { focus, middle }: CardZoom = {}): Point {
  function place(side: 'width' | 'height', edge: 'left' | 'top', wanted: number | undefined): number {
    const room = box[side] - card[side] * scale
    // A larger card leaves no gap at its edges, and a smaller one stays in the middle.
    const centred = wanted === undefined || room >= 0 ? room / 2 : clamp(box[side] / 2 - wanted * scale, room, 0)
    if (!focus) return centred
    const [start, length] = [focus[edge] * scale, focus[side] * scale]
    if (length > box[side]) return (box[side] - length) / 2 - start
    return clamp(centred, -start, box[side] - start - length)
  }
  return { x: place('width', 'left', middle?.x), y: place('height', 'top', middle?.y) }
}

const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)
