import type { CSSProperties } from 'react'
import { isGrey } from '#foundation/utils/isGrey.ts'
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

/** The colours of texts and links on a ground, for the style of what has it. */
export function inksOn(ground: string | undefined): CSSProperties {
  const ink = inkOn(ground)
  const link = ink === '#fff' ? 'var(--ov-text-on-inverse-muted)' : 'var(--ov-text-link)'
  return ink ? ({ '--ov-card-ink': ink, '--ov-card-link': link } as CSSProperties) : {}
}

/**
 * The colour in which words are drawn that are highlighted, or lie in a filled box, where it isn't their own. That stays,
 * but for a black or white that is lost there: a theme has given them that.
 */
export function inkOfWords(color?: string, highlight?: string, fill?: string): string | undefined {
  const own = readColor(color ?? '')
  const ground = [highlight, own && fill].find((each) => inkOn(each))
  const isFine = own && !(isGrey(own) && isLostOn(ground, color))
  return ground && !isFine ? readableOn(ground) : undefined
}
