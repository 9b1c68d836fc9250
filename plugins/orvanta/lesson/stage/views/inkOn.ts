import { Color } from '#foundation/utils/Color.ts'
import { readableOn } from '#foundation/utils/readableOn.ts'

/** The colour on a ground for text that has none of its own. Where there is no ground, that of what lies under it counts. */
export function inkOn(ground: string | undefined): string | undefined {
  if (!ground || readableOn(ground) === 'inherit' || new Color(ground).a < 128) return undefined
  return readableOn(ground) === '#fff' ? '#fff' : 'var(--ov-text)'
}
