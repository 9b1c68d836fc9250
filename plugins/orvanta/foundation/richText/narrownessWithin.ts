import { narrownessOf, USUAL_WIDTH } from './LayoutWork.ts'

/** Pixels of the letters that most texts have. */
const USUAL_SIZE = 16
const INDENTS: Record<string, number> = { ul: 1.6 * USUAL_SIZE, ol: 1.6 * USUAL_SIZE, blockquote: 15 }
/** Signs as wide as a sentence: an Arabic blessing, and some of cuneiform. */
const WIDE_SIGNS = /[\ufdfd\u{12000}-\u{1254f}]/gu
const LETTERS_OF_WIDE_SIGN = 30

const PIXELS: Record<string, number> = { px: 1, pt: 4 / 3, pc: 16, in: 96, cm: 38, mm: 3.8, q: 1, rem: USUAL_SIZE }
const SIDES = [
  ...['margin-left', 'margin-right', 'margin-inline-start', 'padding-left', 'padding-right'],
  ...['border-left-width', 'border-right-width'],
]

interface Place {
  width: number
  /** Of its letters. */
  size: number
}

/**
 * How many times more lines a text takes than in a usual place, with what its own styles leave of the width: margins,
 * lists and quotes within each other, large letters and wide signs. `width` is that of its place, as a card's large
 * letters have a wide one.
 */
export function narrownessWithin(text: Element, width = USUAL_WIDTH): number {
  const letters = text.textContent.length
  if (letters === 0) return narrownessOf(width)
  return Math.max(narrownessOf(width), linesOf(text, { width, size: USUAL_SIZE }) / letters)
}

function linesOf(parent: Element, place: Place): number {
  let lines = 0
  for (const child of parent.childNodes) {
    if (child instanceof HTMLElement) lines += linesOf(child, placeWithin(child, place))
    else lines += lettersOf(child.textContent ?? '') * narrownessOf((place.width * USUAL_SIZE) / place.size)
  }
  return lines
}

const lettersOf = (text: string) => text.length + (text.match(WIDE_SIGNS)?.length ?? 0) * LETTERS_OF_WIDE_SIGN

function placeWithin(element: HTMLElement, around: Place): Place {
  const { localName, style } = element
  const inner = around.width - (INDENTS[localName] ?? 0)
  if (!element.hasAttribute('style')) return { width: inner, size: around.size }
  const read = (name: string, whole: number, size: number) => pixelsOf(style.getPropertyValue(name), whole, size)
  const size = read('font-size', around.size, around.size) ?? around.size
  const widthOf = (name: string) => read(name, around.width, size)
  const width = inner - SIDES.reduce((sum, side) => sum + (widthOf(side) ?? 0), 0)
  return { width: Math.min(width, widthOf('width') ?? width, widthOf('max-width') ?? width), size }
}

function pixelsOf(value: string, whole: number, size: number): number | undefined {
  const [, number, unit = ''] = /^([\d.]+(?:e[+-]?\d+)?)([a-z]+|%)?$/i.exec(value) ?? []
  if (number === undefined) return undefined
  if (unit === '%') return (Number(number) / 100) * whole
  return Number(number) * (PIXELS[unit.toLowerCase()] ?? size)
}
