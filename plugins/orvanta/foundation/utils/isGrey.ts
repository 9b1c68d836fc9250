import type { Color } from './Color.ts'

/** Whether it is black, white or between them. What pages write in has mostly a tinge. */
export function isGrey({ r, g, b }: Color, tinge: number): boolean {
  return Math.max(r, g, b) - Math.min(r, g, b) <= tinge
}
