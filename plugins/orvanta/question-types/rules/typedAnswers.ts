import type { QuestionOption } from '#assessment/model/Question.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { isSameInLatin } from '#foundation/locale/isSameInLatin.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { type NumberSigns, numberSigns } from '#foundation/locale/numberSigns.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { LONGEST, type Reading, readFormula } from './formulas/readFormula.ts'
import { simplify } from './formulas/simplify.ts'
import { writeFormula } from './formulas/writeFormula.ts'
import { plainText } from './plainText.ts'

/** How the student's language and the teacher's write numbers. */
export interface Signs {
  typed: NumberSigns
  accepted: NumberSigns
  /** One of the two writes the third of October as 3.10. */
  hasPointDates: boolean
  /** Of the student's page. */
  language?: string
}

/** Of a student's page and a teacher's; the language of the one stands in for that of the other. */
export function signsOf(typed?: string, accepted = typed): Signs {
  const locales = [typed, accepted].map((language) => formatLocale(language))
  return {
    language: typed,
    typed: numberSigns(typed),
    accepted: numberSigns(accepted),
    hasPointDates: locales.some((locale) => new Intl.DateTimeFormat(locale).format(0).includes('.')),
  }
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
  const [given, wanted] = [typed, optionText].map((html) => withoutFullStop(withPowers(html))) as [string, string]
  const isSame = (one: string, other: string) =>
    isSameNotation(one, other, { ...signs, hasPointDates: false }, (text, same) => text === same)
  return isSameInLatin(given, wanted, (one, other) => isSame(one, other) || isSame(raiseUnits(one), raiseUnits(other)))
}

/** Phones set one after two blanks. */
export const withoutFullStop = (text: string) => text.replace(/([\p{L}\p{N}])[.．。]$/u, '$1')

/** Few find the small signs of 5 cm² and m/s² on their keyboard. But m2 may also be the second of some masses. */
const raiseUnits = (text: string) =>
  text.replace(/((?:^|[\d\s/])(?:[kdcmµμ]m|ft|in)|(?:\d |\/)m|\/s)([23])(?![\p{L}\p{N}])/gu, '$1^$2')

/** Rich text as plain text, in which raised signs stay raised. */
export const withPowers = (html?: string | null) =>
  plainText(
    html
      ?.replace(/<sup>([^<]*)<\/sup>/g, '^{$1}')
      // The field writes xᵃb so, and xᵃᵇ with braces.
      .replace(/<span class="mathquill-embedded-latex">[^<]*/g, (formula) =>
        formula.replace(/\^([a-z])(?=[a-z])/gi, '^{$1}'),
      ),
  )

/** By x^ab, plain text may mean that both letters are raised, or only the first. */
const RAISES_LETTERS = /\^[a-z] ?[a-z]/i

/** Too much for two spellings of the same: 1/2 is three times as long as ½. The commands of a formula field are longer still. */
export function differInLength(one: string, other: string): boolean {
  const isFar = (lengths: number[], slack: number, times: number) =>
    Math.max(...lengths) > slack + times * Math.min(...lengths)
  const lengthsOf = (...texts: string[]) => texts.map(({ length }) => length)
  const withoutCommands = [one, other].map((text) => text.replace(/\\[a-z]+/gi, ''))
  return isFar(lengthsOf(one, other), 200, 8) || isFar(lengthsOf(...withoutCommands), 30, 4)
}

/**
 * A text that reads the same is the same, whatever its numbers would mean in another language. 0.50 will do for 0.5; but who
 * accepts 0.50 may have asked for two decimals.
 */
export function isSameNotation(
  typed: string,
  accepted: string,
  signs: Signs,
  isSame: (one: string, other: string) => boolean,
): boolean {
  if (typed.length > LONGEST) return typed === accepted
  if (differInLength(typed, accepted)) return false
  const mayBeDate = signs.hasPointDates && /(?:^|\D)[1-9]\d?\.10(?:\.|$)/.test(typed)
  const spellings = new Set(mayBeDate ? [typed] : [typed, dropZeros(typed, signs.typed)])
  return (RAISES_LETTERS.test(typed + accepted) ? [false, true] : [false]).some((raisesOneLetter) => {
    if (isSame(toLine(typed, { raisesOneLetter }), toLine(accepted, { raisesOneLetter }))) return true
    const wanted = toLine(accepted, { raisesOneLetter, signs: signs.accepted })
    return [...spellings].some((text) => isSame(toLine(text, { raisesOneLetter, signs: signs.typed }), wanted))
  })
}

/**
 * What `toLine` has made of the last texts: each typed one is compared with several that are accepted, and these with the answers
 * of a whole class.
 */
const LINES = new Map<string, string>()
const MOST_LINES = 10_000

function toLine(text: string, reading: Reading): string {
  const key = JSON.stringify([reading, text])
  const line = LINES.get(key) ?? writeFormula(simplify(readFormula(text, reading)))
  if (LINES.size >= MOST_LINES) LINES.clear()
  LINES.set(key, line)
  return line
}

/** Without the zeros that end a decimal fraction. Verse 5,30 and version 3.10 are none, nor is the point (1,20). */
function dropZeros(typed: string, signs: NumberSigns): string {
  const text = latinSigns(typed, signs)
  return text.replace(/\d+(?:[.,]\d+)*/g, (number, at: number) => {
    const fraction = /\d+$/.exec(number)?.[0] ?? ''
    const [whole, sign] = [number.slice(0, -fraction.length - 1), number.charAt(number.length - fraction.length - 1)]
    const isThousand = sign !== signs.decimal && (fraction.length === 3 || /\D/.test(whole))
    const before = text.slice(Math.max(0, at - 2), at)
    const isPlace = (!text.includes('\\') && /[§\p{Ll}] ?$/u.test(before)) || (sign === ',' && /[([{]$/.test(before))
    if (!sign || whole.includes(sign) || isThousand || isPlace) return number
    const decimals = fraction.replace(/0+$/, '')
    return whole + (decimals && sign + decimals)
  })
}
