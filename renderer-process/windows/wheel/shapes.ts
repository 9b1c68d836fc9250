import type { Shape } from '#host/types.ts'
import { COLLAPSED_SIZE, EXPANDED_SIZE } from './sizes.ts'

/** The hub with the sign-in light that juts out of it. */
export const hubShape: Shape = [
  { circle: [COLLAPSED_SIZE / 2, COLLAPSED_SIZE / 2, COLLAPSED_SIZE / 2] },
  { circle: [77, 73, 12] },
]

export const ringShape: Shape = [{ circle: [EXPANDED_SIZE / 2, EXPANDED_SIZE / 2, EXPANDED_SIZE / 2] }]
