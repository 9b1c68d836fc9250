import type { Size } from '#host/types.ts'

/** A shape that cards can have, with its size in pixels. */
export interface CardRatio extends Size {
  ovRatio: string
  ratio: number
}

export const SUPPORTED_RATIOS: CardRatio[] = [
  { ovRatio: '4:3', ratio: 4 / 3, width: 800, height: 600 },
  { ovRatio: '16:9', ratio: 16 / 9, width: 1280, height: 720 },
  { ovRatio: '16:10', ratio: 16 / 10, width: 1152, height: 720 },
  { ovRatio: '21:9', ratio: 21 / 9, width: 1680, height: 720 },
]

/** The shape of cards that fills a display best; of two that are as near, the first. */
export function getLessonDimensions({ width, height }: Size): CardRatio {
  const distance = ({ ratio }: CardRatio) => Math.abs(ratio - width / height)
  return SUPPORTED_RATIOS.reduce((best, next) => (distance(next) < distance(best) ? next : best))
}
