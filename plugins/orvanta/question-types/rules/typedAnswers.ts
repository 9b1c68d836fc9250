import type { QuestionOption } from '#assessment/model/Question.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { type NumberSigns, numberSigns, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { FUNCTION, join, LONGEST, toNotation } from './notation.ts'
import { plainText, tidy } from './plainText.ts'

/** How the student's language and the teacher's write numbers. */
export interface Signs {
  typed: NumberSigns
  accepted: NumberSigns
  isFrench: boolean
  /** One of the two writes the third of October as 3.10. */
  hasPointDates: boolean
}

/** Of a student's page and a teacher's; the language of the one stands in for that of the other. */
export function signsOf(typed?: string, accepted = typed): Signs {
  const locales = [typed, accepted].map((language) => formatLocale(language))
  return {
    typed: numberSigns(typed),
    accepted: numberSigns(accepted),
    isFrench: locales.some((locale) => locale.startsWith('fr')),
    hasPointDates: locales.some((locale) => new Intl.DateTimeFormat(locale).format(0).includes('.')),
  }
}

/** Where blanks say nothing: beside numbers, and beside the signs of a formula. Between words they do. */
const HAS_NOTATION = /[\p{N}\p{Sm}*·^/]/u
const countGaps = (text: string) => text.match(/\p{L}{2} (?=\p{L}{2})/gu)?.length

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
  const spellings = caseSensitive ? [spell(accepted)] : [spell(accepted), writeOutUmlauts(spell(accepted))]
  if (spellings.some((spelling) => isSame(spell(close(typed)), spelling))) return true
  if (!HAS_NOTATION.test(accepted) || typed.length > LONGEST) return false
  if (!accepted.includes('\\') && countGaps(close(typed)) !== countGaps(accepted)) return false
  const [given, wanted] = [typed, withPowers(optionText)].map((text) => shortenDates(close(text))) as [string, string]
  const notations = [(text: string) => text, raiseSigns, leavePowers]
  if (!IS_RAISED.test(given) || !IS_RAISED.test(wanted)) notations.push(lowerSigns)
  return notations.some((toLine) => isSameNotation(toLine(given), toLine(wanted), signs, isSame))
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
  const ofNumbers = { ...signs, hasPointDates: false }
  const [given, wanted] = [withPowers(typed), withPowers(optionText)]
  if (given.length > LONGEST) return given === wanted
  const isSame = (one: string, other: string) => isSameNotation(one, other, ofNumbers, (a, b) => a === b)
  return [(text: string) => text, lowerBases, leavePowers].some((toLine) => isSame(toLine(given), toLine(wanted)))
}

const withPowers = (html?: string | null) =>
  plainText(
    html
      ?.replace(/<sup>([^<]*)<\/sup>/g, '^{$1}')
      // The field writes xᵃb so, and xᵃᵇ with braces.
      .replace(/<span class="mathquill-embedded-latex">[^<]*/g, (formula) =>
        formula.replace(/\^([a-z])(?=[a-z])/gi, '^{$1}'),
      ),
  )

/** Of sin x and log₂ x: the name, and what it is of. */
const NAMED = `((?:${FUNCTION})(?:[_^]\\d{1,3})?)`
const ARGUMENT = ` ?((?:(?!${FUNCTION})[\\p{L}\\d]|\\.(?=\\d))+°?)`

/** Brackets that sin x does without. Before a further factor they say where it ends, as does the sign in sin x·y. */
const BRACKETED = new RegExp(`${NAMED}\\(${ARGUMENT}\\)(?!(?!${FUNCTION})[\\p{L}\\d(√^!'°])`, 'gu')
const BELOW = new RegExp(`([/^])\\((\\p{L}+|${NAMED}${ARGUMENT})\\)(?![\\p{L}\\d(√*^!'°])`, 'gu')
const MULTIPLIED = new RegExp(`${NAMED}${ARGUMENT}\\*(?=[\\p{L}(√])`, 'gu')

/** Without what may be left out: those brackets, and the sign before a letter, unless it ends a fraction or a power. */
const toCore = (text: string, signs?: NumberSigns) =>
  toNotation(text, signs)
    .replace(MULTIPLIED, '$1($2)')
    .replace(/([/^_]?)(\p{L}+|\))\*(?=([\p{L}(√]))/gu, (all, start, factor, next) =>
      !start || (start === '^' && /[(√]/.test(next)) ? start + factor : all,
    )
    .replace(BRACKETED, (_, name, argument) => join(name, argument))
    // Below a stroke, cos x stands without brackets, too.
    .replace(BELOW, '$1$2')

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
  if (isSame(toCore(typed), toCore(accepted))) return true
  if (typed.length > LONGEST) return false
  const wanted = toCore(accepted, signs.accepted)
  const isWanted = (text: string) => isSame(toCore(text, signs.typed), wanted)
  const mayBeDate = signs.hasPointDates && /(?:^|\D)[1-9]\d?\.10(?:\.|$)/.test(typed)
  return isWanted(typed) || (!mayBeDate && isWanted(dropZeros(typed, signs.typed)))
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

/** 01.05.2026 is 1.5.2026. */
const shortenDates = (text: string) =>
  text.replace(/(^|[^\d.,/])0?(\d{1,2})([./])0?(\d{1,2})\3(?=(?:\d\d){1,2}(?!\d))/g, '$1$2$3$4$3')

/** French keyboards have no œ. French books set a blank before some signs, which few type. */
const spell = (text: string) =>
  latinSigns(text, UNKNOWN_SIGNS)
    .replaceAll('œ', 'oe')
    .replaceAll('Œ', 'OE')
    .replace(/ (?=[?!:;])/g, '')

/** Huegel is what Germans write for Hügel on a keyboard from abroad. */
const writeOutUmlauts = (text: string) => text.replace(/[äöü]/gi, (letter) => `${letter.normalize('NFD').charAt(0)}e`)

/** Phones set one after two blanks. */
const withoutFullStop = (text: string) => tidy(text).replace(/([\p{L}\p{N}])\.$/u, '$1')

/** The base in log2(x), which stands on the line where a keyboard has no small digits. */
const lowerBases = (text: string) => text.replace(/log(\d+)(?= ?\(| [\p{L}\d])/gu, 'log_$1')

/** As a text, x^ab may be xᵃb, too. */
const leavePowers = (text: string) => text.replace(/\^([a-z]) ?(?=[a-z])/gi, '^$1*')

/** Few find the small signs of m² and Fe³⁺ on their keyboard. */
const raiseSigns = (text: string) =>
  lowerBases(text)
    .replace(/((?:^|[\d\s/])(?:[kdcmµμ]?m|ft|in|s))([23])(?![\p{L}\p{N}])/giu, '$1^$2')
    .replace(/[⁰¹²³⁴-⁹]*[⁺⁻](?![⁰¹²³⁴-⁹])/g, (charge) => `^${charge.normalize('NFKC').replace('−', '-')}`)
    .replace(/\^[({]?(\d*[+-])[)}]?(?![^\s)\]])/g, '^($1)')

const IS_RAISED = /[\^⁰¹²³⁴-⁹⁺⁻]/

/** Ions and isotopes on the line: SO42- and 14C. */
const lowerSigns = (text: string) =>
  raiseSigns(text)
    .replace(/((?:[A-Z][a-z]?|[)\]])[\d₀-₉]*)\^\((\d*[+-])\)/g, '$1$2')
    .replace(/([A-Z][a-z]?\d) (?=\d[+-](?: |$))/g, '$1')
    .replace(/[\p{L})\]][₀-₉]+|(?:^| )[⁰¹²³⁴-⁹]+(?=[A-Z])/gu, (digits) => digits.normalize('NFKC'))

/** French keyboards have no capitals with accents. Short words, such as où, are told apart by theirs. */
const ACCENTED = /^(?:Ç.|[ÀÂÈ-ÊÎÏÔÙÛ]..)/i

const isSameInFrench = (one: string, other: string) =>
  isSameWithoutCase(one, other) || isSameWithoutCase(spellLike(other, one), spellLike(one, other))

/** Takes the accent from the first letter of each word that begins with a bare capital in the other text. */
function spellLike(model: string, text: string): string {
  return text.replace(/\p{L}+/gu, (word, at: number) => {
    const bare = word.charAt(0).normalize('NFD').charAt(0).toUpperCase()
    const mayBeBare = ACCENTED.test(word) || (at === 0 && /^à /i.test(text))
    return mayBeBare && model.charAt(at) === bare ? bare + word.slice(1) : word
  })
}

/**
 * Turkish has its own other case for i and ı, which a phone that writes English doesn't know. Capitals lose the accents of
 * Greek and the ß. Russians write е for ё.
 */
function isSameWithoutCase(typed: string, accepted: string): boolean {
  const [one, bare] = dropVowels(typed, accepted)
  const other = bare.replace(/ё/gi, (letter, at: number) => (/е/i.test(one.charAt(at)) ? one.charAt(at) : letter))
  const inSmall = (text: string) => ['en', 'tr'].map((language) => text.toLocaleLowerCase(language))
  return (
    inSmall(one).some((text) => inSmall(other).includes(text)) ||
    ([typed, accepted].some(isInCapitals) &&
      ['en', 'el'].some((language) => one.toLocaleUpperCase(language) === other.toLocaleUpperCase(language)))
  )
}

const isInCapitals = (text: string) => text === text.toUpperCase()

const DOUBLINGS = /[\u0651\u05bc\u05c1\u05c2]/g

/**
 * Words in Arabic and Hebrew may lack any of their vowels, but not have others. Of a single letter the vowel is what was
 * asked for.
 */
function dropVowels(...texts: [string, string]): [string, string] {
  // The last vowel of شكرًا may be written above either letter.
  const [one = [], other = []] = texts.map(
    (text) =>
      text
        .replaceAll('\u0640', '')
        .replaceAll('\u0627\u064b', '\u064b\u0627')
        .match(/.\p{M}*/gsu) ?? [],
  )
  if (one.length !== other.length || one.length < 2) return texts
  const drop = (letters: string[], models: string[]) =>
    letters.map((letter, at) => (isSameLetter(letter, models[at]!) ? letter.charAt(0) : letter)).join('')
  return [drop(one, other), drop(other, one)]
}

/** A letter without marks may have any; one that is only marked as doubled, any vowel. */
function isSameLetter(...letters: [string, string]): boolean {
  if (!letters.every((letter) => /^[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(letter))) return false
  const [one, other] = letters.map((letter) => letter.slice(1)) as [string, string]
  const [vowels, others] = [one, other].map((marks) => marks.replace(DOUBLINGS, ''))
  const isDoubledAlike = String(one.match(DOUBLINGS)) === String(other.match(DOUBLINGS))
  return !one || !other || (isDoubledAlike && (!vowels || !others || vowels === others))
}
