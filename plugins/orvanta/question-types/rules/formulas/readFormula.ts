import type { NumberSigns } from '#foundation/locale/numberSigns.ts'
import { cleanText } from './cleanText.ts'
import { EMPTY, type Factor, type Formula, fractionOf, isNumber, productOf, type Term } from './Formula.ts'
import { findPartners } from './findPartners.ts'
import { findSolutions, type Links } from './findSolutions.ts'
import { type Index, lowerIndices } from './lowerIndices.ts'
import { readTokens, type Token } from './readTokens.ts'

export interface Reading {
  /** By which numbers are read; without them they stay as they are written. */
  signs?: NumberSigns
  /** Between the solutions of an equation. Without them, their order counts. */
  links?: Links
  /** Without the zeros that end a decimal fraction. */
  dropsZeros?: boolean
  /** Those that may stand on the line. */
  indices?: Index[]
}

/** Nobody types longer formulas, or nests deeper. What is beyond stays a text, so that no answer holds up the others. */
export const LONGEST = 1000
const DEEPEST = 60

const PLUS = ['+', '-', '±', '∓']
const CURRENCY = /^\p{Sc}$/u
const MARKS = ['°', "'", '%', '!']

/** Reads what the keypad, a formula field or a keyboard has written. Nothing is calculated, and nothing refused. */
export function readFormula(written: string, reading: Reading = {}): Formula {
  if (written.length > LONGEST) return { is: 'sign', text: written.replaceAll(' ', '') }
  const { text, isLatex } = cleanText(written, reading.signs)
  const tokens = lowerIndices(readTokens(text, isLatex, reading), reading.indices ?? [])
  const partners = findPartners(tokens)
  let at = 0
  let end = tokens.length
  let depth = 0
  /** Behind the letters that were raised or lowered last. */
  let operandEnd = -1

  const next = (): Token | undefined => (at < end ? tokens[at] : undefined)
  const isNext = (...signs: string[]) => next()?.is === 'sign' && signs.includes(tokens[at]!.text)
  const isLetter = () => next()?.is === 'letter'

  function take(...signs: string[]): string {
    return isNext(...signs) ? tokens[at++]!.text : ''
  }

  function nested(read: () => Formula): Formula {
    if (depth > DEEPEST) {
      const rest = tokens.slice(at, end)
      at = end
      return { is: 'sign', text: rest.map(({ text }) => text).join('') }
    }
    depth++
    const inner = read()
    depth--
    return inner
  }

  /** All between the bracket that comes next and its partner. One that is never closed ends with its equation. */
  function readInside(): Formula {
    const outer = end
    end = Math.min(partners.get(at) ?? end, end)
    at++
    const inner = nested(readRow)
    at = Math.min(end + 1, outer)
    end = outer
    return inner
  }

  function readRow(): Formula {
    const parts: Formula[] = []
    while (at < end) {
      const start = at
      const part = readSum()
      parts.push(at > start ? part : { is: 'sign', text: tokens[at++]!.text })
    }
    return parts.length === 1 ? parts[0]! : { is: 'row', parts }
  }

  function readSum(): Formula {
    const terms: Term[] = [{ sign: take(...PLUS), of: readRatio() }]
    while (isNext(...PLUS)) terms.push({ sign: take(...PLUS), of: readRatio() })
    return terms.length === 1 && !terms[0]!.sign ? terms[0]!.of : { is: 'sum', terms }
  }

  function readRatio(): Formula {
    const parts = [readProduct()]
    while (take(':')) parts.push(readProduct())
    return parts.length === 1 ? parts[0]! : { is: 'ratio', parts }
  }

  function readProduct(): Formula {
    const factors: Factor[] = isNext('/') ? [{ of: EMPTY }] : []
    while (at < end) {
      if (take('/')) factors.push({ of: readDivisor(), isBelow: true })
      else if (take('*') || startsFactor()) factors.push({ of: readSigned() })
      else break
    }
    return factors.length > 0 ? productOf(factors) : EMPTY
  }

  /** Letters beside each other stay together below a stroke: J/kgK. A number is one of its own: 2/3x. */
  function readDivisor(): Formula {
    const factors = [{ of: EMPTY }]
    let goesOn = isLetter()
    factors[0] = { of: readSigned() }
    while (goesOn && (isLetter() || isNext('('))) {
      goesOn = isLetter()
      factors.push({ of: readFactor() })
    }
    return productOf(factors)
  }

  function readSigned(): Formula {
    const sign = take(...PLUS)
    if (sign) return { is: 'sum', terms: [{ sign, of: nested(readSigned) }] }
    return startsFactor() ? readFactor() : EMPTY
  }

  function startsFactor(): boolean {
    const token = next()
    return token !== undefined && (token.is !== 'sign' || /^[{^_]$/.test(token.text) || (partners.get(at) ?? 0) > at)
  }

  function readFactor(): Formula {
    let factor = nested(readBase)
    while (at < end) {
      const mark = take(...MARKS)
      if (mark) factor = { is: 'marked', base: factor, mark }
      else if (take('^')) {
        const raised = readRaised()
        const isRoot = factor === EMPTY && next()?.is === 'root'
        if (isRoot) at++
        factor = isRoot ? { is: 'root', index: raised, of: readOperand(isLatex) } : raise(factor, raised)
      } else if (take('_')) factor = lower(factor, readOperand(isLatex, '_'))
      else if (next()?.is !== 'number') break
      // SO4 2-
      else if (tokens[at]!.hasGap && isCharge(at + 1)) factor = raise(factor, readRaised())
      // Plain text writes an index on the line: H2O.
      else factor = { is: 'index', base: factor, index: { is: 'sign', text: tokens[at++]!.text }, isOnLine: true }
    }
    return factor
  }

  function readBase(): Formula {
    const { is, text } = tokens[at]!
    if (is === 'sign') return /^[\^_]$/.test(text) ? EMPTY : readBracket()
    at++
    if (is === 'number') return readMixed({ is: 'sign', text })
    // $5 is 5 $.
    if (CURRENCY.test(text) && next()?.is === 'number')
      return productOf([{ of: readBase() }, { of: { is: 'sign', text } }])
    if (is === 'function') return readCall(text)
    if (is === 'fraction') return fractionOf(readOperand(true), readOperand(true))
    if (is === 'root') {
      const index = isNext('[') ? readInside() : undefined
      return { is: 'root', index, of: readOperand(isLatex) }
    }
    return { is: 'sign', text }
  }

  function readMixed(whole: Formula): Formula {
    if (next()?.is === 'fraction') {
      const part = nested(readBase)
      const isMixed = part.is === 'product' && part.factors.every(({ of }) => isNumber(of))
      return isMixed ? { is: 'mixed', whole, part } : productOf([{ of: whole }, { of: part }])
    }
    const [above, stroke, below] = tokens.slice(at, Math.min(at + 3, end))
    if (above?.is !== 'number' || stroke?.text !== '/' || below?.is !== 'number') return whole
    at += 3
    return { is: 'mixed', whole, part: fractionOf({ is: 'sign', text: above.text }, { is: 'sign', text: below.text }) }
  }

  function readBracket(): Formula {
    const { text: open } = tokens[at]!
    // The bracket of P_B(A) and e^x(x+1) belongs to no function B or x.
    const before = at === operandEnd ? undefined : tokens[at - 1]
    const hasSign = /^[+-]$/.test(tokens[at + 1]?.text ?? '')
    const [first, second] = tokens.slice(at + (hasSign ? 2 : 1))
    const of = readInside()
    if (open === '{') return of
    const close = { '(': ')', '[': ']', '\\{': '}' }[open] ?? open
    // f(x) isn't fx, 12:(3·2) isn't 12:3·2, and (1,2) may be a point. But in German, x=(-1,5) is a number.
    const mayBeTwo = first?.hasComma && !(hasSign && reading.signs?.decimal === ',')
    const isPoint = mayBeTwo && /^[)\]]$/.test(second?.text ?? '') && !/^[-+*/]$/.test(before?.text ?? '')
    const says = isPoint || of.is === 'row' || before?.is === 'letter' || /^[:']$/.test(before?.text ?? '')
    // In [H+], it is that of a concentration.
    const isRound = open === '(' || (open === '[' && of.is === 'sum' && of.terms.at(-1)!.of !== EMPTY)
    if (isRound && !says) return of
    const isSet = open === '\\{' && reading.signs
    return { is: 'bracket', open: open.replace('\\', ''), of: isSet ? withoutOrder(of) : of, close }
  }

  function readCall(name: string): Formula {
    const base = take('_') ? readOperand(isLatex, '_') : undefined
    const exponent = take('^') ? readOperand(isLatex) : undefined
    const of = isNext('(') ? readInside() : readArgument()
    const call: Formula = { is: 'call', name, base, of }
    return exponent ? { is: 'power', base: call, exponent } : call
  }

  /** Of sin 2x: up to the next sign, function or bracket. */
  function readArgument(): Formula {
    const factors: Factor[] = []
    while (startsFactor() && next()?.is !== 'function' && !(factors.length > 0 && isNext('('))) {
      factors.push({ of: readFactor() })
    }
    // Nobody divides the sine of π: in sin π/6, it is that of the fraction.
    if (tokens[at - 1]?.text === 'π' && take('/')) factors.push({ of: readDivisor(), isBelow: true })
    return factors.length > 0 ? productOf(factors) : EMPTY
  }

  /** What a command or a sign such as the power's takes: one sign, or several in brackets. */
  function readOperand(isOneDigit: boolean, place?: '^' | '_'): Formula {
    return nested(() => {
      const token = next()
      if (place === '^' && isCharge(at)) return readCharge()
      const sign = take(...PLUS)
      if (sign) return { is: 'sum', terms: [{ sign, of: readOperand(isOneDigit, place) }] }
      if (!token) return EMPTY
      if (token.is === 'number') {
        const length = isOneDigit ? 1 : token.text.length
        const text = token.text.slice(0, length)
        if (text === token.text) at++
        else tokens[at] = { ...token, text: token.text.slice(length) }
        return raiseFurther({ is: 'sign', text }, place)
      }
      if (token.is === 'letter') {
        const letters: Factor[] = []
        do letters.push({ of: raiseFurther({ is: 'sign', text: tokens[at++]!.text }, place) })
        while (
          // In C_nH_2n, the H has an index of its own.
          !isLatex &&
          place !== '^' &&
          isLetter() &&
          !tokens[at]!.hasGap &&
          !(place && tokens[at + 1]?.text === '_')
        )
        if (place) operandEnd = at
        return productOf(letters)
      }
      if (isNext('(')) return readInside()
      if (startsFactor()) return readBase()
      return { is: 'sign', text: tokens[at++]!.text }
    })
  }

  /** With the sign of an ion, wherever that stands: Fe^3+ and Fe³+. */
  function readRaised(): Formula {
    const raised = readOperand(false, '^')
    return isNumber(raised) && isCharge(at) ? readCharge(raised) : raised
  }

  /** A sign behind which nothing stands to be added, not even that a series goes on. */
  function isCharge(place: number): boolean {
    const [sign, after] = tokens.slice(place, Math.min(place + 2, end))
    return (
      /^[+-]$/.test(sign?.text ?? '') &&
      (!after || (after.is === 'sign' && after.text !== '…' && !partners.has(place + 1)))
    )
  }

  const readCharge = (number = EMPTY): Formula => ({
    is: 'sum',
    terms: [
      { sign: '', of: number },
      { sign: take(...PLUS), of: EMPTY },
    ],
  })

  /** In e^x², the power of the power. But x_1² is that of x. */
  function raiseFurther(base: Formula, place?: '^' | '_'): Formula {
    return !isLatex && place !== '_' && take('^') ? raise(base, readOperand(false, '^')) : base
  }

  const solutions = reading.links ? findSolutions(tokens, reading.links) : []
  if (solutions.length === 0) return withoutOuterBracket(readRow())
  const parts = solutions.map(([from, to]) => {
    at = from
    end = to
    return readRow()
  })
  return { is: 'solutions', parts }
}

function raise(base: Formula, exponent: Formula): Formula {
  // The field has no other place for a degree.
  if (exponent.is === 'sign' && /^[°']+$/.test(exponent.text)) return { is: 'marked', base, mark: exponent.text }
  return { is: 'power', base, exponent }
}

function lower(base: Formula, index: Formula): Formula {
  return base.is === 'power' ? { ...base, base: lower(base.base, index) } : { is: 'index', base, index }
}

/** Of the elements of a set. But {1, 2, …} goes on as it begins, and {x | x > 2} is no list. */
function withoutOrder(formula: Formula): Formula {
  const parts = formula.is === 'row' ? formula.parts : []
  const isSign = (part: Formula, pattern: RegExp) => part.is === 'sign' && pattern.test(part.text)
  const isList = parts.length > 1 && parts.every((part, at) => isSign(part, /^[,;]$/) === (at % 2 === 1))
  if (!isList || parts.some((part) => isSign(part, /^…$/))) return formula
  return { is: 'solutions', parts: parts.filter((_, at) => at % 2 === 0) }
}

/** (x = 3) is x = 3, but (1; 2) isn't 1; 2. */
function withoutOuterBracket(formula: Formula): Formula {
  if (formula.is !== 'bracket' || formula.open !== '(' || formula.of.is !== 'row') return formula
  const { parts } = formula.of
  const isList = parts.length === 0 || parts.some((part) => part.is === 'sign' && /^[,;|]$/.test(part.text))
  return isList ? formula : formula.of
}
