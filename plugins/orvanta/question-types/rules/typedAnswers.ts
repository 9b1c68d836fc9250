import type { QuestionOption } from '#assessment/model/Question.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { plainText, tidy } from './plainText.ts'

const LOOKS_ONLY = /^(?:\\(?:left|right|q?quad|[\s,;:!])|~)$/

/** Accepted answers are rich text, typed ones are not. */
export function isSameText(typed: string, { optionText }: QuestionOption, caseSensitive = false): boolean {
  const [given, accepted] = [straighten(tidy(typed)), straighten(plainText(optionText))]
  return caseSensitive ? given === accepted : given.toLowerCase() === accepted.toLowerCase()
}

export function isWithinTolerance(typed: string, { optionText, tolerance }: QuestionOption): boolean {
  const [given, accepted] = [readStoredNumber(typed), readStoredNumber(plainText(optionText))]
  if (given === undefined || accepted === undefined) return false
  const allowed = Math.abs(tolerance || 0)
  // Decimal fractions aren't exact: 0.4 - 0.3 is a little more than 0.1.
  const slack = allowed && 2 * Number.EPSILON * Math.max(Math.abs(given), Math.abs(accepted), allowed)
  return Math.abs(given - accepted) <= allowed + slack
}

/** The same signs in the same order; nothing is calculated. Both are rich text. */
export function isSameFormula(typed: string, { optionText }: QuestionOption): boolean {
  return signsOf(typed) === signsOf(optionText)
}

/** Phones and word processors put in curly quotes by themselves. */
function straighten(text: string): string {
  return text.replace(/[\u2018\u2019\u02bc]/g, "'").replace(/[\u201c-\u201e]/g, '"')
}

function signsOf(html?: string): string {
  const signs: string[] = []
  for (const [sign] of plainText(html).matchAll(/\\[a-z]+|\\.|\S/giu)) {
    if (sign === '}' && signs.at(-2) === '{' && signs.at(-1) !== '}') signs.splice(-2, 1)
    else if (!LOOKS_ONLY.test(sign)) signs.push(sign)
  }
  return signs.join(' ')
}
