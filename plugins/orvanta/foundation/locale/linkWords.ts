import { formatLocale } from './formatLocale.ts'

/** What these languages say for "and", or for "or", but for single Latin letters, which may also be unknowns. */
export const linkWords = (type: 'conjunction' | 'disjunction', ...languages: (string | undefined)[]): string[] =>
  languages
    .map((language) => new Intl.ListFormat(formatLocale(language), { type }).format(['1', '2']).slice(1, -1).trim())
    .filter((word) => !/^[a-z]?$/i.test(word))
