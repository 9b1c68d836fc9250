import { formatLocale } from '#foundation/locale/formatLocale.ts'

const segmenter = new Intl.Segmenter()

/** As a reader counts them: a letter with its marks is one. */
export const lettersOf = (text: string): string[] => Array.from(segmenter.segment(text), ({ segment }) => segment)

export const hasMoreLetters = (text: string, most: number): boolean => lettersOf(text).length > most

/** Letters and pairs that Turkish has only in words from abroad, and hardly there. */
const NOT_TURKISH = /[qwxßàáäèéëíñóùú]|ck|[cst]h|ee|ei|eu|ie|oo|ou|tz/i
/** Beginnings of words that are Turkish nevertheless, such as "koordinat" and "ithal". */
const TURKISH = /\b(koo[rp]|zoolo|itha|feth[ei]|methi|isha|reis|atei[sz])/gi

/**
 * The language in which words are spelled, where it decides on their capitals: that of whoever wrote them, unless they are
 * for a lesson in Turkish abroad, or for one in another language in Turkey.
 */
export function spellingOf(words: readonly string[], writtenIn = formatLocale()): string {
  const text = words.join(' ')
  if (/[ıİğ]/.test(text)) return 'tr'
  return /^tr\b/.test(writtenIn) && NOT_TURKISH.test(text.replace(TURKISH, '')) && !/ş/i.test(text) ? 'en' : writtenIn
}

/** A word's letters as tiles show them: in capitals, so that none tells where the word begins. */
export function capitalsOf(word: string, spelling: string): string[] {
  return lettersOf(word.trim().normalize()).map((letter) => {
    const capital = letter.toLocaleUpperCase(spelling).normalize()
    return capital.length === 1 || lettersOf(capital).length === 1 ? capital : letter
  })
}

/** The same for a grid, which leaves out blanks and hyphens. */
export const gridLettersOf = (word: string, spelling: string): string[] => capitalsOf(closeUp(word), spelling)

export const closeUp = (word: string): string => word.replace(/[\s\p{Pd}]/gu, '').normalize()
