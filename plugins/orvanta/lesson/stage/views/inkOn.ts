import { readableOn } from '#foundation/utils/readableOn.ts'
import { readColor } from '#foundation/utils/readColor.ts'

/** Whether text of this colour couldn't be read there. */
export function isLostOn(ground: string | undefined, color: string | undefined): boolean {
  return Boolean(color) && inkOn(ground) !== undefined && readableOn(color!) === readableOn(ground!)
}

/** The colour on a ground for text that has none of its own. Where there is no ground, that of what lies under it counts. */
export function inkOn(ground: string | undefined): string | undefined {
  const color = readColor(ground ?? '')
  if (!color || color.a < 128) return undefined
  return readableOn(ground!) === '#fff' ? '#fff' : 'var(--ov-text)'
}
