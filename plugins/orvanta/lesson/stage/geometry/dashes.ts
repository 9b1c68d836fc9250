import type { ComponentStyles } from '../../model/Component.ts'
import { toPixels } from './toPixels.ts'

/** The lengths of a line's dashes and gaps. Those that are too fine to be seen are none. */
export function readDashes(pattern: unknown): number[] {
  const lengths = (String(pattern ?? '').match(/[\d.]+/g) ?? []).map(Number)
  return lengths.every((length) => length >= 1) ? lengths : []
}

/** The tools keep a border's pattern as they keep an outline's: as the lengths of its dashes and gaps. */
export function borderStyleOf({ borderStyle = '', strokeDashArray = borderStyle }: ComponentStyles): string {
  if (borderStyle === 'dashed' || borderStyle === 'dotted') return borderStyle
  const dash = toPixels(strokeDashArray)
  if (!dash) return 'solid'
  return dash <= 2 ? 'dotted' : 'dashed'
}
