import type { Length } from '../../model/Component.ts'
import { readPixels } from '../../model/readPixels.ts'

/** A stored length as a number, for those who must know when there is none. */
export function toPixels(value: unknown): number | undefined {
  const pixels = readPixels(value as Length, Number.NaN)
  return Number.isNaN(pixels) ? undefined : pixels
}
