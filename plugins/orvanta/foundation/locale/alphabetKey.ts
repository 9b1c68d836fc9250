import { fold } from './fold.ts'
import { formatLocale } from './formatLocale.ts'
import { nameKey, sortable } from './nameKey.ts'

interface Alphabet {
  /** It has other small letters for I and İ. */
  isTurkish: boolean
  /** A sign for the place of each letter, and of each pair that counts as one. */
  places: Map<string, string>
  pieces: RegExp
}

const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => String.fromCharCode(from + index))
const LATIN = range(0x61, 0x7a)
const LETTERS = [
  ...LATIN,
  ...range(0xdf, 0x58f),
  ...range(0x5d0, 0x6ff),
  ...range(0xe01, 0xe4e),
  ...range(0x1e00, 0x1fff),
].filter((sign) => /[\p{L}\p{M}]/u.test(sign))
const EAST_ASIAN = [...range(0x3041, 0x30ff), ...range(0x4e00, 0x9fff)]
/** Above blanks and digits. */
const FIRST_PLACE = 0x100

const alphabets = new Map<string, Alphabet | undefined>()
let latest: { language?: string; alphabet?: Alphabet } = {}

/**
 * A text by which the database sorts names much as `compareNames` does in that language: "Ćwik" follows all other names in
 * C where Polish is read, and "Åberg" ends a Swedish list.
 */
export function alphabetKey(name: string, language?: string): string {
  const alphabet = findAlphabet(language)
  if (!alphabet) return nameKey(name)
  const { isTurkish, pieces, places } = alphabet
  const text = name.normalize('NFKC')
  return sortable(isTurkish ? text.toLocaleLowerCase('tr') : text.toLowerCase())
    .replace(SPOKEN_LATER, '$2$1')
    .replace(pieces, (piece) => places.get(piece) ?? piece)
}

/** Thai writes some vowels before the letter after which they are spoken and sorted. */
const SPOKEN_LATER = /([\u0e40-\u0e44])([\u0e01-\u0e2e])/g

/** Nothing for a language that sorts as English does, by `nameKey`. */
export function findAlphabet(language = 'en'): Alphabet | undefined {
  if (latest.language === language) return latest.alphabet
  // Browsers may name anything, but there are only so many languages. Without the wishes after their names, that is.
  const { baseName } = new Intl.Locale(formatLocale(language))
  const { locale } = new Intl.Collator(baseName).resolvedOptions()
  if (!alphabets.has(locale)) alphabets.set(locale, readAlphabet(locale))
  latest = { language, alphabet: alphabets.get(locale) }
  return latest.alphabet
}

function readAlphabet(locale: string): Alphabet | undefined {
  const collator = new Intl.Collator(locale, { sensitivity: 'base' })
  // Arabic letters have another place where nothing follows.
  const compareBy = (rules: Intl.Collator) => (one: string, other: string) =>
    rules.compare(`${one}\u062f`, `${other}\u062f`)
  const compare = compareBy(collator)
  const compareInEnglish = compareBy(new Intl.Collator('en', { sensitivity: 'base' }))
  const isEastAsian = /^(ja|zh)/.test(locale)
  // "ch" may follow all else in c, and "aa" even z.
  const pairs = LATIN.flatMap((one) => LATIN.map((other) => one + other)).filter(
    (pair) => collator.compare(pair, `${pair.charAt(0)}zz`) > 0,
  )
  const isOwn = (letter: string) => fold(letter) === letter || compare(letter, fold(letter)) !== 0
  const own = [...pairs, ...LETTERS.filter(isOwn), ...(isEastAsian ? EAST_ASIAN : [])].sort(compare)
  const isAlike = (one: string, other: string) => compareInEnglish(one, other) === compare(one, other)
  if (!isEastAsian && own.every((letter, at) => !at || isAlike(own[at - 1]!, letter))) return undefined

  const places = new Map<string, string>()
  let place = FIRST_PLACE
  for (const [at, letter] of own.entries()) {
    if (at && compare(own[at - 1]!, letter)) place++
    // Some signs, such as the tones of Thai, count for nothing.
    places.set(letter, compare(letter, '') ? String.fromCharCode(place) : '')
  }
  for (const letter of LETTERS) {
    if (!places.has(letter)) places.set(letter, Array.from(fold(letter), (part) => places.get(part) ?? part).join(''))
  }
  const pieces = new RegExp([...pairs, '[\\p{L}\\p{M}]'].join('|'), 'gu')
  return { isTurkish: locale.startsWith('tr'), pieces, places }
}
