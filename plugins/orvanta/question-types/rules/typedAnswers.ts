import type { QuestionOption } from '#assessment/model/Question.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { type NumberSigns, numberSigns, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { toNotation } from './notation.ts'
import { plainText, tidy } from './plainText.ts'

/** How the student's language and the teacher's write numbers. */
export interface Signs {
  typed: NumberSigns
  accepted: NumberSigns
  isFrench: boolean
}

/** Of a student's page and a teacher's; the language of the one stands in for that of the other. */
export function signsOf(typed?: string, accepted = typed): Signs {
  const isFrench = [typed, accepted].some((language) => formatLocale(language).startsWith('fr'))
  return { typed: numberSigns(typed), accepted: numberSigns(accepted), isFrench }
}

/** Where blanks say nothing: beside numbers, and beside the signs of a formula. */
const HAS_NOTATION = /[\p{N}\p{Sm}*·^/]/u

/** Accepted answers are rich text, typed ones are not. Who scores case scores the full stop at the end, too. */
export function isSameText(
  typed: string,
  { optionText }: QuestionOption,
  signs: Signs,
  caseSensitive = false,
): boolean {
  const isAlike = signs.isFrench ? isSameInFrench : isSameWithoutCase
  const isSame = caseSensitive ? (one: string, other: string) => one === other : isAlike
  const close = caseSensitive ? tidy : withoutFullStop
  const accepted = close(plainText(optionText))
  if (isSame(spell(close(typed)), spell(accepted))) return true
  if (!HAS_NOTATION.test(accepted)) return false
  const [given, wanted] = [typed, withPowers(optionText)].map((text) => shortenDates(close(text))) as [string, string]
  return (
    isSameNotation(given, wanted, signs, isSame) || isSameNotation(raiseUnits(given), raiseUnits(wanted), signs, isSame)
  )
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

/**
 * A text that reads the same is the same, whatever its numbers would mean in another language. 0.50 will do for 0.5; but who
 * accepts 0.50 may have asked for two decimals.
 */
function isSameNotation(
  typed: string,
  accepted: string,
  signs: Signs,
  isSame: (one: string, other: string) => boolean,
) {
  if (isSame(toNotation(typed), toNotation(accepted))) return true
  const wanted = toNotation(accepted, signs.accepted)
  const isWanted = (text: string) => isSame(toNotation(text, signs.typed), wanted)
  // To a German teacher 3.10 from an English phone is a day in October.
  const isOneLanguage = signs.typed.decimal === signs.accepted.decimal
  return isWanted(typed) || (isOneLanguage && isWanted(dropZeros(typed, signs.typed)))
}

/** Without the zeros that end a decimal fraction. */
function dropZeros(text: string, signs: NumberSigns): string {
  const fraction =
    signs.decimal === ',' ? /(^|[^\d.,])(\d+),(\d*?)0+(?![.,]?\d)/g : /(^|[^\d.,])(\d+)\.(\d*?)0+(?![.,]?\d)/g
  return latinSigns(text, signs).replace(
    fraction,
    (_, before: string, whole: string, decimals: string) => before + whole + (decimals && signs.decimal + decimals),
  )
}

/** 01.05.2026 is 1.5.2026. */
const shortenDates = (text: string) => text.replace(/(^|[^\d.,/])0?(\d{1,2})([./])0?(\d{1,2})\3(?=\d\d)/g, '$1$2$3$4$3')

/** French keyboards have no œ. */
const spell = (text: string) => latinSigns(text, UNKNOWN_SIGNS).replaceAll('œ', 'oe').replaceAll('Œ', 'OE')

/** Phones set one after two blanks. */
const withoutFullStop = (text: string) => tidy(text).replace(/([\p{L}\p{N}])\.$/u, '$1')

/** Few find the small 2 of m² on their keyboard. */
const raiseUnits = (text: string) =>
  text.replace(/((?:^|[\d\s/])(?:[kdcmµμ]?m|ft|in|s))([23])(?![\p{L}\p{N}])/giu, '$1^$2')

/** Its keyboards have no capitals with accents. */
function isSameInFrench(one: string, other: string): boolean {
  const [a, b] = isInCapitals(one) || isInCapitals(other) ? [one.toUpperCase(), other.toUpperCase()] : [one, other]
  return isSameWithoutCase(one, other) || isSameWithoutCase(spellLike(b, a), spellLike(a, b))
}

/** Takes the accent from each capital that has none in the other text. */
function spellLike(model: string, text: string): string {
  return text.replace(/[ÀÂÇÈ-ËÎÏÔÙÛÜ]/g, (letter, at) => {
    const bare = letter.normalize('NFD').charAt(0)
    return model[at] === bare ? bare : letter
  })
}

/**
 * Turkish has its own other case for i and ı, which a phone that writes English doesn't know. Capitals lose the accents of
 * Greek and the ß. Arabic and Hebrew may be written without any of their vowels.
 */
function isSameWithoutCase(...texts: [string, string]): boolean {
  const bare = texts.map((text) => text.replace(VOWELS, '')) as [string, string]
  const [one, other] = bare.some((text, place) => text === texts[place]) ? bare : texts
  const inSmall = (text: string) => ['en', 'tr'].map((language) => text.toLocaleLowerCase(language))
  return (
    inSmall(one).some((text) => inSmall(other).includes(text)) ||
    (texts.some(isInCapitals) &&
      ['en', 'el'].some((language) => one.toLocaleUpperCase(language) === other.toLocaleUpperCase(language)))
  )
}

const VOWELS = /[\u05b0-\u05bd\u05c1\u05c2\u05c7\u0640\u064b-\u0652]/g

const isInCapitals = (text: string) => text === text.toUpperCase()
