import type { Factor, Formula } from './Formula.ts'

/** How tightly each kind holds together. What holds less than its place needs is written in brackets. */
const HOLD: Record<Formula['is'], number> = {
  row: 0,
  solutions: 0,
  sum: 1,
  ratio: 2,
  product: 3,
  mixed: 4,
  power: 4,
  index: 5,
  marked: 5,
  sign: 5,
  root: 5,
  call: 5,
  bracket: 5,
}

/**
 * On one line, with small digits and the brackets that the order of reckoning needs. Two formulas are the same if they are
 * written alike.
 */
export const writeFormula = (formula: Formula, least = 0): string => inPlace(write(formula), formula, least)

const inPlace = (text: string, { is }: Formula, least: number) => (HOLD[is] < least ? `(${text})` : text)

function write(formula: Formula): string {
  switch (formula.is) {
    case 'sign':
      return formula.text
    case 'row':
      return formula.parts.map((part) => writeFormula(part, 1)).join('')
    case 'solutions':
      return formula.parts
        .map((part) => writeFormula(part))
        .sort()
        .join(';')
    case 'sum':
      return formula.terms.map(({ sign, of }) => sign + writeFormula(of, 2)).join('')
    case 'ratio':
      return formula.parts.map((part) => writeFormula(part, 3)).join(':')
    case 'product':
      return formula.factors.reduce(writeFactor, '')
    case 'mixed':
      return `${writeFormula(formula.whole)} ${writeFormula(formula.part)}`
    case 'power':
      return writeFormula(formula.base, 5) + writeSmall('^', formula.exponent)
    case 'index':
      return writeIndex(writeFormula(formula.base, 5), formula)
    case 'marked':
      return writeFormula(formula.base, 5) + formula.mark
    case 'root':
      return `√${formula.index ? `[${writeFormula(formula.index)}]` : ''}(${writeFormula(formula.of)})`
    case 'call':
      return `${formula.name}${formula.base ? writeSmall('_', formula.base) : ''}(${writeFormula(formula.of)})`
    case 'bracket':
      return formula.open + writeFormula(formula.of) + formula.close
  }
}

/** The sign between two factors is only written where they would otherwise be read as something else. */
function writeFactor(before: string, { of, isBelow }: Factor, at: number, factors: Factor[]): string {
  const factor = writeFormula(of, 4)
  if (isBelow) return `${before}/${factor}`
  return before + (at > 0 && (factors[at - 1]!.isBelow || /^(?:\d|$)/.test(factor)) ? '*' : '') + factor
}

function writeIndex(base: string, { index, isOnLine }: Formula & { is: 'index' }): string {
  return isOnLine ? (/\d$/.test(base) ? `${base} ` : base) + writeFormula(index) : base + writeSmall('_', index)
}

const SMALL = { '^': [...'⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻'], _: [...'₀₁₂₃₄₅₆₇₈₉₊₋'] }

/** Whole numbers and charges have signs of their own. */
function writeSmall(place: keyof typeof SMALL, formula: Formula): string {
  const text = write(formula)
  return /^[\d+-]+$/.test(text) ? toSmall(place, text) : place + inPlace(text, formula, 5)
}

export const toSmall = (place: keyof typeof SMALL, signs: string): string =>
  Array.from(signs, (sign) => SMALL[place]['0123456789+-'.indexOf(sign.replace('\u2212', '-'))]).join('')
