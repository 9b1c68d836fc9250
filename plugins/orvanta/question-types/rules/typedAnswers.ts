import type { QuestionOption } from '#assessment/model/Question.ts'
import { plainText, tidy } from './plainText.ts'

const NUMBER = /[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?/gi
const ONLY_NUMBER = new RegExp(`^${NUMBER.source}$`, 'i')
const LOOKS_ONLY = /^(?:\\(?:left|right|q?quad|[\s,;:!])|~)$/

/** Accepted answers are rich text, typed ones are not. */
export function isSameText(typed: string, { optionText }: QuestionOption, caseSensitive = false): boolean {
  const [given, accepted] = [straighten(tidy(typed)), straighten(plainText(optionText))]
  return caseSensitive ? given === accepted : given.toLowerCase() === accepted.toLowerCase()
}

export function isWithinTolerance(typed: string, { optionText, tolerance }: QuestionOption): boolean {
  const [given, accepted] = [readNumber(typed), readNumber(plainText(optionText))]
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

/** A number written with a point. */
export function readNumber(text: string): number | undefined {
  const written = text.trim().replaceAll('\u2212', '-')
  return ONLY_NUMBER.test(written) && Number.isFinite(Number(written)) ? Number(written) : undefined
}

/** The one number in a rich text, or nothing: a fraction or a sum must not turn into some other number. */
export function toNumberText(html?: string): string {
  const text = plainText(html)
    .replaceAll('\u2212', '-')
    .replace(/(?<=[1-9]\d{0,2}),(?=\d{3}(?!\d))/g, '')
    .replace(/(?<=\d),(?=\d)/g, '.')
  const numbers = text.match(NUMBER) ?? []
  return numbers.length === 1 && !/[\\^]/.test(text) ? numbers[0]! : ''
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
