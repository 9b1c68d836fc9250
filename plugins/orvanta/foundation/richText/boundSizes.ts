/** Those in a page's lessons and messages. Hardly anybody uses as many. */
const MOST_SIZES = 100

/** The sizes of elements whose letters are larger or smaller than those around them. */
const OF_TAGS: Record<string, string> = {
  h1: '2em',
  h2: '1.5em',
  h3: '1.25em',
  h5: '0.9em',
  h6: '0.8em',
  small: 'smaller',
  sub: '0.75em',
  sup: '0.75em',
}
const NAMED: Record<string, string> = {
  'xx-small': '9px',
  'x-small': '10px',
  small: '13px',
  medium: '16px',
  large: '18px',
  'x-large': '24px',
  'xx-large': '32px',
  smaller: '0.83em',
  larger: '1.2em',
}
const PIXELS: Record<string, number> = {
  '': 1,
  px: 1,
  pt: 4 / 3,
  pc: 16,
  mm: 96 / 25.4,
  cm: 96 / 2.54,
  in: 96,
  rem: 16,
}
const SHARES: Record<string, number> = { em: 1, '%': 0.01 }

const SIZED = ['[style*="font-size" i]', ...Object.keys(OF_TAGS)].join()
const MARKER = '--ov-marker-font-size'

interface Size {
  value: number
  /** Pixels, or times the size of the text's place. */
  unit: 'px' | 'em'
}

const OF_PLACE: Size = { value: 1, unit: 'em' }
const known = new Set<string>()

/**
 * A browser prepares each font anew for every size of its letters, so thousands of sizes would hold a page up. Past the most,
 * they are rounded to two digits.
 */
export function boundSizes(text: Element): void {
  const sizes = new Map<Element, Size>()
  for (const element of text.querySelectorAll<HTMLElement>(SIZED)) {
    const { style } = element
    const parent = element.parentElement?.closest(SIZED)
    const around = (parent && sizes.get(parent)) ?? OF_PLACE
    const own = style.fontSize || OF_TAGS[element.localName]
    const size = own ? bound(own, around) : { ...around, shown: own }
    if (size.shown && size.shown !== own) style.fontSize = size.shown
    sizes.set(element, size)
    const marker = style.getPropertyValue(MARKER)
    if (marker) style.setProperty(MARKER, bound(marker.trim(), size).shown)
  }
}

/** A size that stands alone, as a page shows it. */
export const shownSize = (size: string): string => bound(size, OF_PLACE).shown

/** The size of letters within others, as it is without those. */
export function sizeWithin(size: string, around = '1em'): string {
  const outer = readSize(around, OF_PLACE) ?? OF_PLACE
  const { value, unit } = readSize(size.toLowerCase(), outer) ?? outer
  return `${Number(value.toFixed(4))}${unit}`
}

function bound(text: string, around: Size): Size & { shown: string } {
  const size = readSize(text.toLowerCase(), around)
  if (!size) return { ...around, shown: 'inherit' }
  const name = size.value.toFixed(4) + size.unit
  if (known.size < MOST_SIZES) known.add(name)
  if (known.has(name)) return { ...size, shown: text }
  const value = Number(size.value.toPrecision(2))
  return { ...size, value, shown: size.unit === 'px' ? `${value}px` : `${value / (around.value || 1)}em` }
}

function readSize(text: string, around: Size): Size | undefined {
  const [, number, unit = ''] = /^(\d+(?:\.\d+)?|\.\d+)([a-z%]*)$/.exec(NAMED[text] ?? text) ?? []
  const [pixels, share] = [PIXELS[unit], SHARES[unit]]
  if (number && pixels) return { value: Number(number) * pixels, unit: 'px' }
  return number && share ? { ...around, value: around.value * Number(number) * share } : undefined
}
