/*
 * Rebuilds a formula tree so that different groupings of the same signs come out alike. simplify
 * goes down through simplifyPart, which simplifies the inner parts before it joins them. A product
 * is gathered factor by factor into a list of fractions, which multiply and divide change in
 * place, and toFactors lays that list out as factors again. A sign before the first factor moves
 * out into a sum of one term, from where a surrounding sum can take it in.
 */
import { EMPTY, type Factor, type Formula, isNumber, productOf, type Term } from './Formula.ts'

/** What is multiplied, above and below one stroke. */
interface Fraction {
  above: Formula[]
  /**
   * Empty where nothing divides.
   */
  below: Formula[]
}

/** The one form of what is only grouped differently: (2/3)x, 2x/3 and ⅔·x; 3x+(-2) and 3x-2. Nothing is calculated. */
export function simplify(formula: Formula): Formula {
  const simple = simplifyPart(formula)
  const [first, ...more] = simple.is === 'sum' ? simple.terms : []
  // x = +3 is x = 3, but 5-(+3) isn't yet 5-3.
  return first?.sign === '+' && first.of !== EMPTY ? sumOf([{ ...first, sign: '' }, ...more]) : simple
}

function simplifyPart(formula: Formula): Formula {
  switch (formula.is) {
    case 'sign':
      // That of a chemical equilibrium is typed as any arrow with two heads.
      return /^[⇌⇄↔]$/.test(formula.text) ? { is: 'sign', text: '⇔' } : formula
    case 'row':
    case 'solutions':
      // Each part is a formula of its own, so it loses its leading plus as well. The parts of a
      // ratio keep theirs.
      return { ...formula, parts: formula.parts.map(simplify) }
    case 'ratio':
      return { ...formula, parts: formula.parts.map(simplifyPart) }
    case 'sum':
      return sumOf(formula.terms.map(simplifyTerm))
    case 'product':
      return simplifyProduct(formula.factors)
    case 'mixed':
      return formula
    case 'power':
      return { ...formula, base: simplifyPart(formula.base), exponent: simplifyPart(formula.exponent) }
    case 'index':
      return { ...formula, base: simplifyPart(formula.base), index: simplifyPart(formula.index) }
    case 'marked':
      return { ...formula, base: simplifyPart(formula.base) }
    default:
      return { ...formula, of: simplifyPart(formula.of) }
  }
}

/**
 * A single term with a sign stays a sum, which is the shape that signedOf looks for.
 */
const sumOf = (terms: Term[]): Formula => (terms.length === 1 && !terms[0]!.sign ? terms[0]!.of : { is: 'sum', terms })

/** What only has a sign before it, such as (-2). */
const signedOf = (formula: Formula) =>
  formula.is === 'sum' && formula.terms.length === 1 ? formula.terms[0] : undefined

/**
 * In 3x+(-2) the plus gives way to the inner sign, which leaves -2. After a minus both signs stay,
 * so 5-(-3) is kept.
 */
function simplifyTerm({ sign, of }: Term): Term {
  const inner = simplifyPart(of)
  const signed = signedOf(inner)
  return signed && (sign === '' || sign === '+') ? signed : { sign, of: inner }
}

function simplifyProduct(factors: Factor[]): Formula {
  const fractions: Fraction[] = []
  // Plain numbers in a bracket stay together only beside another factor above: (2·3)/4 becomes
  // 2·3/4.
  const isMultiplied = factors.filter(({ isBelow }) => !isBelow).length > 1
  let sign = ''
  factors.forEach(({ of, isBelow }, at) => {
    let factor = simplifyPart(of)
    // Only the first factor above hands its sign to the whole: (-2)x becomes -(2x), but x(-2)
    // stays.
    const signed = at === 0 && !isBelow ? signedOf(factor) : undefined
    if (signed) {
      sign = signed.sign
      factor = signed.of
    }
    if (isBelow) divide(fractions, factor)
    else if (isMultiplied && isReckoned(factor)) multiply(fractions, alone(factor))
    else for (const fraction of fractionsOf(factor)) multiply(fractions, fraction)
  })
  const product = productOf(fractions.flatMap(toFactors))
  return sumOf([{ sign, of: product }])
}

/** A single stroke takes in all that it is multiplied by. Two fractions stay two. */
function multiply(fractions: Fraction[], { above, below }: Fraction): void {
  // In (2/3)x, the x joins the 2 above the 3. In 2(x/3), nothing divides the 2 yet, so both parts
  // of x/3 join it.
  const last = fractions.at(-1)
  if (last && (below.length === 0 || (fractions.length === 1 && last.below.length === 0))) {
    last.above.push(...above)
    last.below.push(...below)
  } else fractions.push({ above: [...above], below: [...below] })
}

function divide(fractions: Fraction[], divisor: Formula): void {
  // x/(2y) gets 2 and y below. x/(y/z) keeps its divisor whole, and in a/b/c the finished a/b goes
  // above c as one formula.
  const last = fractions.pop() ?? { above: [], below: [] }
  const [first, ...more] = fractionsOf(divisor)
  const isPlain = more.length === 0 && first!.below.length === 0
  const above = last.below.length > 0 ? [productOf(toFactors(last))] : last.above
  fractions.push({ above, below: isPlain ? first!.above : [divisor] })
}

const alone = (formula: Formula): Fraction => ({ above: [formula], below: [] })

/** In (2·3)·4, the bracket says what comes first. */
const isReckoned = (formula: Formula) =>
  formula.is === 'product' && formula.factors.every(({ of, isBelow }) => !isBelow && isNumber(of))

/**
 * A factor above that follows a divisor starts the next fraction: 2/3·x/y gives 2/3 and x/y.
 */
function fractionsOf(formula: Formula): Fraction[] {
  if (formula.is !== 'product') return [alone(formula)]
  const fractions: Fraction[] = []
  for (const { of, isBelow } of formula.factors) {
    const last = fractions.at(-1)
    const isPlain = of.is === 'product' && !of.factors.some((factor) => factor.isBelow)
    if (isBelow) last?.below.push(...(isPlain ? of.factors.map((factor) => factor.of) : [of]))
    else if (last && last.below.length === 0) last.above.push(of)
    else fractions.push({ above: [of], below: [] })
  }
  return fractions
}

function toFactors({ above, below }: Fraction): Factor[] {
  if (below.length === 0) return above.map((of) => ({ of }))
  // The 1 goes only before something that is no number, so 1/2 and 1·3/4 keep it.
  const [first, second] = above
  // ½x is x/2.
  const isOne = first?.is === 'sign' && first.text === '1' && second && !isNumber(second)
  return [
    ...above.slice(isOne ? 1 : 0).map((of) => ({ of })),
    { of: productOf(below.map((of) => ({ of }))), isBelow: true },
  ]
}
