import { formatNumber as writeNumber } from '#foundation/locale/formatNumber.ts'
import { numberSigns, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { toStoredNumber } from '#foundation/locale/readNumber.ts'
import type { Lang } from '#strings/root.ts'

export type AngleUnit = 'radians' | 'degrees'
export type Term = (x: number) => number

export interface Fault {
  fault: keyof Lang['cardTools']['calculator']['faults']
  /** What it is about. */
  word?: string
}

/** An empty line has none of them. */
export type Reading = { curve?: Term; value?: number } & Partial<Fault>

export const LONGEST_LINE = 200

/** The sine of π is 0, not what is left of rounding π. */
const exact = (value: number, angle: number) => (Math.abs(value) < 1e-15 * Math.abs(angle) ? 0 : value)
const sin = (angle: number) => exact(Math.sin(angle), angle)
const cos = (angle: number) => exact(Math.cos(angle), angle)

const FUNCTIONS = new Map<string, (value: number, radiansPerUnit: number) => number>([
  ['asin', (ratio, unit) => Math.asin(ratio) / unit],
  ['acos', (ratio, unit) => Math.acos(ratio) / unit],
  ['atan', (ratio, unit) => Math.atan(ratio) / unit],
  ['sin', (angle, unit) => sin(angle * unit)],
  ['cos', (angle, unit) => cos(angle * unit)],
  ['tan', (angle, unit) => sin(angle * unit) / cos(angle * unit)],
  ['sqrt', Math.sqrt],
  ['abs', Math.abs],
  ['exp', Math.exp],
  ['ln', Math.log],
  ['log', Math.log10],
])

export const FUNCTION_NAMES = [...FUNCTIONS.keys()]

const SYMBOLS = new Map<string, Term>([
  ['x', (x) => x],
  ['pi', () => Math.PI],
  ['e', () => Math.E],
])

/** Where only rounding tells two numbers apart, as in 0.3 − 0.2 − 0.1, nothing is left. Whole ones are exact. */
function add(a: number, b: number): number {
  const sum = a + b
  const isExact = Number.isSafeInteger(a) && Number.isSafeInteger(b)
  return !isExact && Math.abs(sum) < 1e-12 * Math.abs(a) ? 0 : sum
}

const SPELLINGS: Record<string, string> = {
  '×': '*',
  '·': '*',
  '÷': '/',
  '−': '-',
  π: 'pi',
  '√': 'sqrt',
  '²': '^2',
  '³': '^3',
  arc: 'a',
}
const TOKEN = new RegExp(String.raw`\d+\.?\d*|\.\d+|${FUNCTION_NAMES.join('|')}|pi|[xye+\-*/^()=]|([a-z]+|\S)`, 'gu')

/** What a line of the calculator says: a function of x, or a sum with its value. Lines come from anybody. */
export function readLine(text: string, unit: AngleUnit = 'radians'): Reading {
  try {
    if (text.length > LONGEST_LINE) refuse('tooLong')
    const tokens = tokensOf(text)
    if (tokens.length === 0) return {}
    const isEquation = tokens[0] === 'y' && tokens[1] === '='
    const side = tokens.slice(isEquation ? 2 : 0)
    if (side.includes('y') || side.includes('=')) refuse('equation')
    const curve = toTerm(side, unit === 'degrees' ? Math.PI / 180 : 1)
    if (isEquation || side.includes('x')) return { curve }
    const value = curve(0)
    return Number.isFinite(value) ? { value } : { fault: 'noValue' }
  } catch (failure) {
    if (failure instanceof Error) throw failure
    return failure as Fault
  }
}

function tokensOf(text: string): string[] {
  const spelled = withPoints(text.toLowerCase()).replace(/[×·÷−π√²³]|arc/g, (sign) => SPELLINGS[sign] ?? sign)
  const tokens = [...spelled.matchAll(TOKEN)]
  const unknown = tokens.find(([, stranger]) => stranger)
  return unknown ? refuse('unknown', unknown[0]) : tokens.map(([token]) => token)
}

/** The keypad writes a point. A comma counts as one unless it may part thousands, as on an English page that of 3,125. */
function withPoints(text: string): string {
  const signs = numberSigns()
  const reader = signs.decimal === ',' ? signs : UNKNOWN_SIGNS
  return text.replace(/[\d.]*,[\d.,]*\d/g, (number) => toStoredNumber(number, reader) || number)
}

/** By the usual order: −x² is −(x²), and 1/2x is half of x. */
function toTerm(tokens: string[], radiansPerUnit: number): Term {
  let at = 0
  const isNext = (signs: string) => at < tokens.length && signs.includes(tokens[at]!)

  function readSum(): Term {
    let sum = readProduct()
    while (isNext('+-')) {
      const [isMinus, a, b] = [tokens[at++] === '-', sum, readProduct()]
      sum = (x) => add(a(x), isMinus ? -b(x) : b(x))
    }
    return sum
  }

  function readProduct(): Term {
    let product = readSigned()
    while (at < tokens.length && !isNext('+-)')) {
      const [isQuotient, a] = [isNext('/'), product]
      if (isNext('*/')) at++
      else if (/\d/.test(tokens[at]!) && /\d/.test(tokens[at - 1]!)) refuse('incomplete')
      const b = readSigned()
      product = isQuotient ? (x) => a(x) / b(x) : (x) => a(x) * b(x)
    }
    return product
  }

  function readSigned(): Term {
    if (!isNext('+-')) return readPower()
    const [isMinus, of] = [tokens[at++] === '-', readSigned()]
    return isMinus ? (x) => -of(x) : of
  }

  function readPower(): Term {
    const base = readFactor()
    if (!isNext('^')) return base
    at++
    const exponent = readSigned()
    return (x) => base(x) ** exponent(x)
  }

  function readFactor(): Term {
    const token = tokens[at++] ?? refuse('incomplete')
    const call = FUNCTIONS.get(token)
    if (call) {
      const of = isNext('(') ? readFactor() : refuse('brackets', token)
      return (x) => call(of(x), radiansPerUnit)
    }
    if (/\d/.test(token)) return () => Number(token)
    if (token !== '(') return SYMBOLS.get(token) ?? refuse('incomplete')
    const inner = readSum()
    return tokens[at++] === ')' ? inner : refuse('incomplete')
  }

  const term = readSum()
  return at < tokens.length ? refuse('incomplete') : term
}

function refuse(fault: Fault['fault'], word?: string): never {
  throw { fault, word } satisfies Fault
}

/** Ten digits, as a pocket calculator shows them, but before the point all that are exact. */
export function formatNumber(value: number): string {
  const size = Math.abs(value)
  const text = size < 1e15 ? String(Number(value.toPrecision(size < 1e10 ? 10 : 15))) : value.toExponential(9)
  return writeNumber(text.replace(/\.?0+e/, 'e'))
    .replace(/e\+?/, '×10^')
    .replaceAll('-', '−')
}
