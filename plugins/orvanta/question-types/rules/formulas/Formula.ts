/** What a formula is made of, in whichever spelling it came. */
export type Formula =
  /** A number, a letter, or a sign that joins nothing. */
  | { is: 'sign'; text: string }
  /** Formulas with signs between them, such as those of a comparison or a list. */
  | { is: 'row'; parts: Formula[] }
  /** Whose order says nothing: the equations of x = 2 or x = 3, and the elements of a set. */
  | { is: 'solutions'; parts: Formula[] }
  | { is: 'sum'; terms: Term[] }
  /** 12 : 4 and 10:30. */
  | { is: 'ratio'; parts: Formula[] }
  | { is: 'product'; factors: Factor[] }
  /** 3½, which isn't 3 · ½. */
  | { is: 'mixed'; whole: Formula; part: Formula }
  | { is: 'power'; base: Formula; exponent: Formula }
  /** x₁; `isOnLine` if it was typed as x1. */
  | { is: 'index'; base: Formula; index: Formula; isOnLine?: boolean }
  /** With a sign behind it: 30°, 5!, f′. */
  | { is: 'marked'; base: Formula; mark: string }
  | { is: 'root'; of: Formula; index?: Formula }
  | { is: 'call'; name: string; of: Formula; base?: Formula }
  /** Only those that say something: (1, 2), |x| and f(x). What the order of reckoning needs is written anew. */
  | { is: 'bracket'; open: string; of: Formula; close: string }

export interface Term {
  sign: string
  of: Formula
}

export interface Factor {
  of: Formula
  /** It stands below the stroke. */
  isBelow?: boolean
}

export const EMPTY: Formula = { is: 'sign', text: '' }

export const isNumber = (formula: Formula) => formula.is === 'sign' && /^[\d.]/.test(formula.text)

export const productOf = (factors: Factor[]): Formula =>
  factors.length === 1 && !factors[0]!.isBelow ? factors[0]!.of : { is: 'product', factors }

export const fractionOf = (above: Formula, below: Formula): Formula =>
  productOf([{ of: above }, { of: below, isBelow: true }])
