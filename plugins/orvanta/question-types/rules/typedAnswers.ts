import type { QuestionOption } from '#assessment/model/Question.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { type NumberSigns, numberSigns, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { toNotation } from './notation.ts'
import { plainText, tidy } from './plainText.ts'

/** How the student's language and the teacher's write numbers. */
export interface Signs {
  typed: NumberSigns
  accepted: NumberSigns
}

/** Of a student's page and a teacher's; the language of the one stands in for that of the other. */
export function signsOf(typed?: string, accepted = typed): Signs {
  return { typed: numberSigns(typed), accepted: numberSigns(accepted) }
}

/** Accepted answers are rich text, typed ones are not. */
export function isSameText(
  typed: string,
  { optionText }: QuestionOption,
  signs: Signs,
  caseSensitive = false,
): boolean {
  const accepted = plainText(optionText)
  const isSame = caseSensitive ? (one: string, other: string) => one === other : isSameWithoutCase
  if (isSame(spell(typed), spell(accepted))) return true
  return /\p{N}/u.test(accepted) && isSameNotation(tidy(typed), withPowers(optionText), signs, isSame)
}

/** Both are in the stored form. */
export function isWithinTolerance(typed: string, { optionText, tolerance }: QuestionOption): boolean {
  const [given, accepted] = [readStoredNumber(typed), readStoredNumber(plainText(optionText))]
  if (given === undefined || accepted === undefined) return false
  const allowed = Math.abs(tolerance || 0)
  // Decimal fractions aren't exact: 0.4 - 0.3 is a little more than 0.1.
  const slack = allowed && 2 * Number.EPSILON * Math.max(Math.abs(given), Math.abs(accepted), allowed)
  return Math.abs(given - accepted) <= allowed + slack
}

/** The same in whatever spelling; nothing is calculated. Both are rich text. */
export function isSameFormula(typed: string, { optionText }: QuestionOption, signs: Signs): boolean {
  return isSameNotation(withPowers(typed), withPowers(optionText), signs, (one, other) => one === other)
}

const withPowers = (html?: string | null) => plainText(html?.replace(/<sup>([^<]*)<\/sup>/g, '^{$1}'))

/** A text that reads the same is the same, whatever its numbers would mean in another language. */
function isSameNotation(
  typed: string,
  accepted: string,
  signs: Signs,
  isSame: (one: string, other: string) => boolean,
) {
  return (
    isSame(toNotation(typed), toNotation(accepted)) ||
    isSame(toNotation(typed, signs.typed), toNotation(accepted, signs.accepted))
  )
}

const spell = (text: string) => latinSigns(tidy(text), UNKNOWN_SIGNS)

/**
 * Turkish has its own other case for i and ı, which a phone that writes English doesn't know. Capitals lose the accents of
 * Greek and the ß.
 */
function isSameWithoutCase(one: string, other: string): boolean {
  const inSmall = (text: string) => ['en', 'tr'].map((language) => text.toLocaleLowerCase(language))
  const inCapitals = [one, other].some((text) => text === text.toUpperCase())
  return (
    inSmall(one).some((text) => inSmall(other).includes(text)) ||
    (inCapitals &&
      ['en', 'el'].some((language) => one.toLocaleUpperCase(language) === other.toLocaleUpperCase(language)))
  )
}
