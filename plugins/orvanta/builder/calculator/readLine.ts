import { create, type MathNode, parseDependencies } from 'mathjs/number'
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

const { parse } = create({ parseDependencies } as never)

/** The sine of π is 0, not what is left of rounding π. */
const exact = (value: number, angle: number) => (Math.abs(value) < 1e-15 * Math.abs(angle) ? 0 : value)
const sin = (angle: number) => exact(Math.sin(angle), angle)
const cos = (angle: number) => exact(Math.cos(angle), angle)

const OF_ANGLES = { sin, cos, tan: (angle: number) => sin(angle) / cos(angle) }
const TO_ANGLES = { asin: Math.asin, acos: Math.acos, atan: Math.atan }
const OTHERS = { sqrt: Math.sqrt, abs: Math.abs, exp: Math.exp, ln: Math.log, log: Math.log10 }

export const FUNCTION_NAMES = Object.keys({ ...TO_ANGLES, ...OF_ANGLES, ...OTHERS })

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

const OPERATORS = new Map<string, (a: Term, b: Term) => Term>([
  ['add', (a, b) => (x) => add(a(x), b(x))],
  ['subtract', (a, b) => (x) => add(a(x), -b(x))],
  ['multiply', (a, b) => (x) => a(x) * b(x)],
  ['divide', (a, b) => (x) => a(x) / b(x)],
  ['pow', (a, b) => (x) => a(x) ** b(x)],
  ['unaryMinus', (a) => (x) => -a(x)],
  ['unaryPlus', (a) => a],
])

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
    const curve = toTerm(parse(withProducts(side)), unit === 'degrees' ? Math.PI / 180 : 1)
    if (isEquation || side.includes('x')) return { curve }
    const value = curve(0)
    return Number.isFinite(value) ? { value } : { fault: 'noValue' }
  } catch (failure) {
    // The parser's own errors are in English, and speak of characters that we have put in.
    return failure instanceof Error ? { fault: 'incomplete' } : (failure as Fault)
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

/** Writes out the sign between factors: the parser would take `x(x+1)` for a call, and `2e-1` for a number. */
function withProducts(tokens: string[]): string {
  const isNumber = (token: string) => /\d/.test(token)
  return tokens
    .map((token, index) => {
      const next = tokens[index + 1] ?? ''
      if (FUNCTION_NAMES.includes(token)) return next === '(' ? token : refuse('brackets', token)
      if (isNumber(token) && isNumber(next)) refuse('incomplete')
      return /[\w)]/.test(token) && /[\w(]/.test(next) ? `${token} *` : token
    })
    .join(' ')
}

/** Only what is listed here gets from the tree into a function. The library never evaluates anything. */
function toTerm(node: MathNode, radiansPerUnit: number): Term {
  const { type, value, name = '', fn, content, args = [] } = node as Branch
  const [first, second] = (content ? [content] : args).map((branch) => toTerm(branch, radiansPerUnit))
  if (type === 'ConstantNode' && typeof value === 'number') return () => value
  if (type === 'SymbolNode') return SYMBOLS.get(name) ?? refuse('unknown', name)
  if (first && type === 'ParenthesisNode') return first
  if (first && type === 'OperatorNode')
    return OPERATORS.get(String(fn))?.(first, second ?? first) ?? refuse('incomplete')
  if (!first || second || type !== 'FunctionNode') return refuse('incomplete')
  const [ofAngle, toAngle, other] = [OF_ANGLES, TO_ANGLES, OTHERS].map((some) =>
    new Map<string, Term>(Object.entries(some)).get(name),
  )
  if (ofAngle) return (x) => ofAngle(first(x) * radiansPerUnit)
  if (toAngle) return (x) => toAngle(first(x)) / radiansPerUnit
  return other ? (x) => other(first(x)) : refuse('unknown', name)
}

/** The fields of those kinds of node that are allowed. */
interface Branch {
  type: string
  value?: unknown
  name?: string
  fn?: unknown
  content?: MathNode
  args?: MathNode[]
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
