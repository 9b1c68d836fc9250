import type { CSSProperties } from 'react'
import { readableOn } from '#foundation/utils/readableOn.ts'
import { readColor } from '#foundation/utils/readColor.ts'
import { THEME_INKS } from '../../themes/theme.ts'

const themeInks: readonly string[] = Object.values(THEME_INKS)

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
 * The colour in which words are drawn that are highlighted, or lie in a filled box, where it isn't their own. What was
 * picked stays; a theme's ink that is lost there doesn't.
 */
export function inkOfWords(color?: string, highlight?: string, fill?: string): string | undefined {
  const own = readColor(color ?? '')
  const ground = [highlight, own && fill].find((each) => inkOn(each))
  const isFine = own && !(themeInks.includes(own.toRGBHexString()) && isLostOn(ground, color))
  return ground && !isFine ? readableOn(ground) : undefined
}
