import { formatLocale } from './formatLocale.ts'

const WORDS = new Map<string, string[]>()

/** How a language says "and" and "or", but for single Latin letters, which may also be unknowns. */
export function linkWords(language?: string): string[] {
  const locale = formatLocale(language)
  const words = WORDS.get(locale) ?? findWords(locale)
  WORDS.set(locale, words)
  return words
}

const findWords = (locale: string) =>
  (['conjunction', 'disjunction'] as const)
    .map((type) => new Intl.ListFormat(locale, { type }).format(['1', '2']).slice(1, -1).trim())
    .filter((word) => !/^[a-z]?$/i.test(word))
