import { formatNumber } from './formatNumber.ts'
import { latinSigns } from './latinSigns.ts'
import { type NumberSigns, numberSigns } from './numberSigns.ts'

const TYPED = /^([+-]?) ?([\d.,' ]*?) ?(?:e([+-]?\d+))?$/i
const THOUSANDS = /^\d{1,3}([.,' ])\d{3}(?:\1\d{3})*$/
const EITHER = /^[1-9]\d{0,2}[.,]\d{3}$/
const WITHIN_TEXT = /[.,]?\d+(?:[.,' ]\d+)*/g
const POWER = / ?[*·×x] ?10(?:\^|(?=[⁻⁰¹²³⁴-⁹]))\(?([+-]?\d+|⁻?[⁰¹²³⁴-⁹]+)\)?$/i
/** Signs with one meaning in every language; they are read as a point and a comma. */
const ARABIC = /[\u066b\u066c]/
const ARABIC_SIGNS: NumberSigns = { decimal: '.', group: ',' }
const STORED = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?$/i

/**
 * A number as somebody writes it, by the signs of the page's language. Nothing for what is no number, or could be two:
 * the other decimal sign counts only where it can't part thousands.
 */
export function readNumber(typed: string, signs?: NumberSigns): number | undefined {
  return readStoredNumber(toStoredNumber(typed, signs))
}

/** The one form in which a typed number is kept: Latin digits and a point, in every language. */
export function toStoredNumber(typed: string, pageSigns = numberSigns()): string {
  const signs = ARABIC.test(typed) ? ARABIC_SIGNS : pageSigns
  const [, sign, digits = '', exponent] = TYPED.exec(latinSigns(typed, signs)) ?? []
  const point = placeOfPoint(digits, signs)
  const [whole, decimals] = [digits.slice(0, point), digits.slice(point + 1)]
  const isClear = /\d/.test(digits) && (/^\d*$/.test(whole) || THOUSANDS.test(whole)) && /^\d*$/.test(decimals)
  if (!isClear) return ''
  const size = whole.replace(/\D/g, '').replace(/^0+(?=\d)/, '') || '0'
  const power = exponent ? `e${Number(exponent)}` : ''
  return `${sign === '-' ? '-' : ''}${size}${decimals && `.${decimals}`}${power}`
}

/** The same for an answer, which may also be 3·10⁸, and 1.414 on a page whose language parts thousands by neither sign. */
export function toAnsweredNumber(typed: string, signs = numberSigns()): string {
  const text = typed.replace(POWER, (_, exponent: string) => `e${exponent.normalize('NFKC').replace('\u2212', '-')}`)
  return toStoredNumber(text, signs) || toStoredNumber(text, { decimal: /[.,]/.exec(text)?.[0] ?? '', group: '' })
}

/** Tells how the page reads the first number in a text that could be meant otherwise: "1.414 = 1414". */
export function explainNumber(text = ''): string | undefined {
  const unclear = text.match(WITHIN_TEXT)?.filter((number) => EITHER.test(number)) ?? []
  return unclear
    .map((number) => [number, formatNumber(toAnsweredNumber(number))])
    .find(([typed, read]) => typed !== read)
    ?.join(' = ')
}

/** Reads the form in which numbers are kept. */
export function readStoredNumber(stored = ''): number | undefined {
  const text = stored.trim().replace('\u2212', '-')
  return STORED.test(text) && Number.isFinite(Number(text)) ? Number(text) : undefined
}

/** Where the decimal sign stands; behind all digits if there is none, and before them if that can't be told. */
function placeOfPoint(digits: string, { decimal, group }: NumberSigns): number {
  const marks = digits.match(/[.,]/g) ?? []
  const last = marks.at(-1) ?? ''
  const place = digits.lastIndexOf(last)
  if (!last || digits.indexOf(last) < place) return digits.length
  if (last === decimal || !EITHER.test(digits)) return place
  return last === group ? digits.length : -1
}
