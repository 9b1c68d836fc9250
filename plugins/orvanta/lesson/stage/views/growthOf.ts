import type { ViewProps } from '../card/ViewProps.ts'
import { toPixels } from '../geometry/toPixels.ts'

interface Growing {
  /** In the card's pixels. */
  size: number
  /** What it needs on the screen, in pixels of that. */
  least: number
  /** The part of the component that it may take. */
  share: number
}

/** On a small screen a card's buttons would be too small for a finger, and its labels for the eye. */
export function growthOf({ model, height, scaleFactor }: ViewProps, { size, least, share }: Growing): number {
  const shown = toPixels(model.styles.height) ?? height
  return Math.max(1, Math.min(least / scaleFactor, shown * share) / size)
}
