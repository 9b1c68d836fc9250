import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { type NumberSigns, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { toStoredNumber } from '#foundation/locale/readNumber.ts'

/** What each sign is also called: by the keypad, by the keys of a formula field, and by who has only letters. */
const SPELLINGS: Record<string, string> = {
  '≤': '\\le \\leq \\leqslant <=',
  '≥': '\\ge \\geq \\geqslant >=',
  '≠': '\\ne \\neq != <>',
  '<': '\\lt',
  '>': '\\gt',
  '→': '\\rightarrow \\to ->',
  '←': '\\leftarrow',
  '≈': '\\approx',
  '≡': '\\equiv',
  '±': '\\pm +/- +-',
  '*': '\\times \\cdot \\ast × · ⋅ • ∗',
  '/': '\\div ÷ ⁄ ∕',
  '∞': '\\infty',
  '°': '\\degree \\circ º ˚',
  "'": '\\prime ′',
  '√': '\\surd sqrt',
  '∈': '\\in',
  '∉': '\\notin',
  '⊂': '\\subset',
  '⊃': '\\supset',
  '∩': '\\cap',
  '∪': '\\cup',
  '∠': '\\angle',
  '€': '\\euro',
  '£': '\\pounds',
  '|': '\\vert \\mid \\lvert \\rvert',
  '{': '\\{ \\lbrace',
  '}': '\\} \\rbrace',
  α: '\\alpha alpha',
  β: '\\beta beta',
  γ: '\\gamma gamma',
  δ: '\\delta delta',
  ε: '\\epsilon \\varepsilon epsilon ϵ',
  θ: '\\theta theta ϑ',
  λ: '\\lambda lambda',
  μ: '\\mu µ',
  π: '\\pi pi',
  ρ: '\\rho',
  σ: '\\sigma sigma',
  τ: '\\tau',
  φ: '\\phi \\varphi phi ϕ',
  ω: '\\omega omega',
  Δ: '\\Delta Delta',
  Σ: '\\Sigma Sigma',
  Ω: '\\Omega Omega',
}

const SIGNS = new Map(
  Object.entries(SPELLINGS).flatMap(([sign, names]) => names.split(' ').map((name) => [name, sign])),
)
const NAMES = [...SIGNS.keys()]
  .sort((one, other) => other.length - one.length)
  .map((name) => name.replace(/[\\^$*+?.()|{}]/g, '\\$&') + (/^\\[a-z]/i.test(name) ? '(?![a-zA-Z])' : ''))

/** Each is tried where the reading has come to. */
const NAME = new RegExp(NAMES.join('|'), 'y')
const LOOKS = /(?:\s|~|\\[,;:! ]|\\(?:left|right|q?quad|displaystyle|operatorname|mathrm|mathit|text)(?![a-zA-Z]))+/y
const FRACTION = /\\[dt]?frac(?![a-zA-Z])/y
const ROOT = /\\sqrt(?![a-zA-Z])/y
const DIGITS = /\d+/y
const NUMBER = /[.,]?\d+(?:[.,' ]\d+)*/y
const TIMES = /x(?=\s*\d)/iy
const SMALL = /[⁰¹²³⁴-⁹⁺⁻ⁿ]+|[₀-₉]+/y
const PARTS = /[¼-¾⅐-⅞]/y
const OTHER = /\\[a-z]+|\\?./iuy

const FACTOR = /^(?:(?:[\d.,]+|\p{L}+|.)(?:\^(?:[\p{L}\d.,]+|\([^()]*\)))?|√(?:\[[^\]]*\])?\([^()]*\))$/u

/** They are written without brackets, too. */
export const FUNCTION = 'sin|cos|tan|cot|log|lg|ln'
/** A number that is multiplied, and before it what the sign keeps apart from that: ln 2·x, a/x²·y. */
const MULTIPLE = new RegExp(`((?:${FUNCTION})(?:[_^]\\d+ )?|/[\\p{L}\\d.]+\\^)?(\\d[\\d.,]*)\\*(?=[\\p{L}(√])`, 'gu')
const CALL = new RegExp(`^(?:${FUNCTION})(?:[_^]\\d+)?\\([^()]*\\)$`)
const ENDS_IN_FUNCTION = new RegExp(`(?:${FUNCTION})(?:[_^]\\d+)?$`)

/** Nobody types longer formulas, and each bracket costs a call. */
export const LONGEST = 1000

/**
 * A formula or a text with numbers in the one notation that all its spellings share. Nothing is calculated. Numbers are
 * read by the signs of a language; without them a comma or point stays the sign that it is.
 */
export function toNotation(source: string, signs?: NumberSigns): string {
  const spelled = latinSigns(source, signs ?? UNKNOWN_SIGNS).replaceAll('{,}', ',')
  const isLatex = /\\|[\^_] ?\{/.test(spelled)
  const text = isLatex ? spelled : spelled.replace(/[{}]/g, '\\$&')
  if (text.length > LONGEST) return text.replaceAll(' ', '')
  let at = 0
  /** What was written when a fraction or a power of letters ended: its stroke ends there, too. */
  let stroked = ''

  function take(pattern: RegExp): string {
    pattern.lastIndex = at
    const [found = ''] = pattern.exec(text) ?? []
    at += found.length
    return found
  }

  /** All up to a closing sign. */
  function series(end?: string): string {
    let written = ''
    while (at < text.length) {
      take(LOOKS)
      if (end && text[at] === end) {
        at++
        break
      }
      const isStroked = written && written === stroked
      const longer = next(written)
      const added = longer.slice(written.length)
      written = isStroked && /^[\p{L}(√]/u.test(added) ? `${written}*${added}` : longer
    }
    return written
  }

  function next(before: string): string {
    if (take(FRACTION)) {
      stroked = ENDS_IN_FUNCTION.test(before) ? `${before}(${over('', part(), part())})` : over(before, part(), part())
      return stroked
    }
    if (take(ROOT)) return `${before}${root(text[at] === '[' ? bracket(']') : '', part())}`
    const small = take(SMALL)
    if (small) {
      const digits = small.normalize('NFKC').replace('−', '-')
      return /[₀-₉]/.test(small) ? lower(before, digits) : `${before}^${factor(digits)}`
    }
    const fraction = take(PARTS)
    if (fraction) return join(before, fraction.normalize('NFKC').replace('⁄', '/'))
    if (/\d$/.test(before) && take(TIMES)) return `${before}*`
    const number = readDigits()
    if (number) return join(before, number)
    const name = take(NAME)
    const sign = SIGNS.get(name) ?? take(OTHER).replace(/^\\(?=.)/, '')
    if (sign === '√') return `${before}${root('', operand())}`
    if (sign === '/') return over(...splitAbove(before), divisor())
    if (sign === '_') return lower(before, isLatex ? part() : operand())
    if (sign === '^') {
      // In sin²30° the field writes the power and the number without a gap.
      const raised = isLatex && ENDS_IN_FUNCTION.test(before) ? part() : operand()
      if (/^[°']+$/.test(raised)) return `${before}${raised}`
      const power = `${before}^${/\^\d+\*?\p{L}/u.test(raised) ? `(${unwrap(raised)})` : factor(raised)}`
      if (isLatex && /\p{L}$/u.test(power)) stroked = power
      return power
    }
    // A bracket closes only itself.
    if (sign === '(') return `${before}(${series(')')})`
    return sign === '{' && !name ? `${before}${series('}')}` : `${before}${sign}`
  }

  /** An index, which plain text writes on the line: H2O. Before another number and in log₂ x, it stays apart. */
  function lower(before: string, index: string): string {
    take(LOOKS)
    const isPlain =
      /[\p{L})]$/u.test(before) &&
      !before.endsWith('log') &&
      /^\d+$/.test(index) &&
      !/^[.,]?\d/.test(text.slice(at, at + 2))
    return `${before}${isPlain ? index : `_${factor(index)}`}`
  }

  function readDigits(): string {
    const start = at
    const number = signs && toStoredNumber(take(NUMBER), signs)
    if (number) return number
    at = start
    return take(DIGITS)
  }

  function bracket(end: string): string {
    at++
    return series(end)
  }

  /** What a command takes: one sign, or several in brackets. */
  function part(): string {
    take(LOOKS)
    if (/\d/.test(text[at] ?? '')) return text[at++]!
    return operand()
  }

  /** What a sign such as the power's stands for. */
  function operand(): string {
    take(LOOKS)
    const first = text[at]
    if (first === '{') return bracket('}')
    if (first === '(') return bracket(')')
    if (first === '-' || first === '+') return `${text[at++]}${operand()}`
    return at < text.length ? next('') : ''
  }

  /** In 1/(x+1)² the power belongs to the bracket. */
  function divisor(): string {
    take(LOOKS)
    const isBracket = text[at] === '('
    const below = operand()
    return isBracket && !/^(?:[\d.,]+|.)$/u.test(below) && /[\^²³]/.test(text.charAt(at)) ? next(`(${below})`) : below
  }

  // Nobody needs a sign between a number and what it multiplies, but ln 2·x isn't ln 2x.
  return series().replace(MULTIPLE, (all, before, number) => (before ? all : number))
}

/** Digits that stand beside each other, as in 3 1/2, stay apart. */
export const join = (before: string, after: string) =>
  before + (/\d$/.test(before) && /^\d/.test(after) ? ' ' : '') + after

const root = (index: string, radicand: string) => `√${index && `[${index}]`}(${unwrap(radicand)})`

function over(before: string, above: string, below: string): string {
  const sum = unwrap(above)
  const isSum = /.[-+±=<>≤≥]/.test(withoutBrackets(sum))
  return `${join(before, isSum ? `(${sum})` : sum)}/${factor(below)}`
}

/** In brackets unless it is a single factor, or a unit such as m²·K. */
function factor(text: string): string {
  const inner = unwrap(text).replace(/(\^\d+)\*(?=\p{L})/gu, '$1')
  return FACTOR.test(inner) || CALL.test(inner) ? inner : `(${inner})`
}

/** A bracket above a stroke, and what stands before it. */
function splitAbove(before: string): [string, string] {
  const start = before.endsWith(')') ? openingOf(before) : -1
  return start === 0 || /[-+±=<>≤≥*,;(]/.test(before[start - 1] ?? '')
    ? [before.slice(0, start), before.slice(start)]
    : [before, '']
}

function unwrap(text: string): string {
  return text.endsWith(')') && openingOf(text) === 0 ? unwrap(text.slice(1, -1)) : text
}

/** Where the bracket begins that ends the text. */
function openingOf(text: string): number {
  let depth = 0
  for (let at = text.length - 1; at >= 0; at--) {
    if (text[at] === ')') depth++
    else if (text[at] === '(' && --depth === 0) return at
  }
  return -1
}

function withoutBrackets(text: string): string {
  const shorter = text.replace(/\([^()]*\)/g, '')
  return shorter === text ? text : withoutBrackets(shorter)
}
