import type { QuestionOption } from '#assessment/model/Question.ts'
import { FUNCTION, LOCAL_FUNCTION } from '#foundation/formulas/signs.ts'
import { isSameInLatin } from '#foundation/locale/isSameInLatin.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { isSameWord, splitLetters } from '#foundation/locale/sameWords.ts'
import { LONGEST } from './formulas/readFormula.ts'
import { tidy } from './plainText.ts'
import { differInLength, isSameNotation, type Signs, withoutFullStop, withPowers } from './typedAnswers.ts'

/** Where blanks say nothing: beside numbers, and beside the signs of a formula. Between words they do. */
const HAS_NOTATION = /[\p{N}\p{Sm}\u2190-\u21ff*·^_/\\△]|(?:^|\P{L})π(?!\p{L})/u
/** Blanks between words. Those beside the sin of sin α say nothing. An index is a part of its word, or one of its own: E kin. */
const countGaps = (text: string, index: string) =>
  text
    .replace(/_[({]?([^(){}\s]*)[)}]?/g, index)
    .replace(CALL, '·')
    .match(/\p{L}{2} (?=\p{L}{2})/gu)?.length
const CALL = new RegExp(`(?:^|\\P{L})(?:${FUNCTION}|${LOCAL_FUNCTION})(?!\\p{L}{2}) ?`, 'gu')

/** Accepted answers are rich text, typed ones are not. Who scores case scores blanks and the full stop at the end, too. */
export function isSameText(
  typed: string,
  { optionText = '' }: QuestionOption,
  signs: Signs,
  caseSensitive = false,
): boolean {
  // Vowel marks and the like make a text longer, but not by this much.
  if (typed.length > LONGEST + 4 * optionText.length) return false
  return isSameInLatin(typed, optionText, (one, other) => isSameWriting(one, withPowers(other), signs, caseSensitive))
}

function isSameWriting(typed: string, key: string, signs: Signs, caseSensitive: boolean): boolean {
  const isSame = caseSensitive ? (one: string, other: string) => one === other : isSameWord
  const close = caseSensitive ? tidy : closeUp
  const [written, accepted] = [close(typed), close(key)]
  if (differInLength(written, accepted)) return false
  const [given, wanted] = [written, accepted].map(caseSensitive ? spell : (text) => spell(withoutFullStop(text)))
  if (isSame(given!, wanted!)) return true
  if (![accepted, written].some((text) => HAS_NOTATION.test(text)) || typed.length > LONGEST) return false
  if (caseSensitive && written.endsWith('.') !== accepted.endsWith('.')) return false
  const hasSameGaps = ['$1', '$&'].some((index) => countGaps(written, index) === countGaps(accepted, index))
  if (!accepted.includes('\\') && !hasSameGaps) return false
  return isSameNotation(written, accepted, signs, isSame)
}

/** What looks the same, or is typed in another way than books print it. */
const SPELLINGS: [printed: RegExp, typed: string][] = [
  // French books set a blank before some signs, and within quotes.
  [/ (?=[?!:;])/g, ''],
  [/« ?| ?»/g, '"'],
  // They raise the end of 1er, XIXe and Mme, some by signs of its own; Italian ones that of 1a guerra. But 2ᵃ is a power.
  [/ᵉ/g, 'e'],
  [/ʳ/g, 'r'],
  [/([\dIVXLCMNn]\.?)\^\((e|er|[eè]?re|[eè]?me|lle|nde?|rd|st|th|os?|a(?=\) [a-z]{2}))\)/g, '$1$2'],
  // What is small in Na⁺/K⁺-ATPase and XᴴXʰ has no key of its own.
  [/(\p{L})⁺/gu, '$1+'],
  [/(\p{L})⁻/gu, '$1-'],
  [/([A-Z])\^\(([A-Za-z])\)/g, '$1$2'],
  // Chinese has two commas, and foreign names have one of two dots.
  [/、/g, ','],
  [/・/g, '·'],
  // Thai แ is also typed as two เ, and ำ in its parts.
  [/เเ/g, 'แ'],
  [/([\u0e48-\u0e4b]?)\u0e4d([\u0e48-\u0e4b]?)\u0e32/g, '$1$2\u0e33'],
]

const spell = (text: string) =>
  SPELLINGS.reduce(
    (spelt, [printed, typed]) => spelt.replace(printed, typed),
    splitLetters(latinSigns(text, UNKNOWN_SIGNS)),
  )

/** Few set a blank after each comma of a list. But 1, 5 isn't 1,5. */
const closeUp = (text: string) =>
  tidy(text).replace(/(\d?) ?([,;،؛，、；]) ?(?=(\d?))/g, (all, before, sign, after) =>
    before && after ? all : before + sign,
  )
