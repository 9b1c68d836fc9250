import { LANGUAGE_CODES } from '../constants/REFERENCE_TYPES.ts'
import { formatLocale } from './formatLocale.ts'
import { lang } from './lang.ts'

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

const worldNames = new Map<string, Map<string, string | undefined>>()

/**
 * What every school starts with (a subject, a grade, a role, a country) in the page's language. Such names travel in
 * English, since code compares them: translate only what is shown. A name that a school has given stays.
 */
export function builtInName(name?: string | null): string {
  if (!name || formatLocale().startsWith('en')) return name ?? ''
  const lists: Record<string, string>[] = Object.values(lang.names)
  return lists.find((list) => Object.hasOwn(list, name))?.[name] ?? readWorldNames().get(name) ?? name
}

/** A list that comes in the order of the English alphabet, in that of the page's language. */
export function sortByBuiltInName<Item extends { name?: string; title?: string }>(items: Item[]): Item[] {
  if (formatLocale().startsWith('en')) return items
  const { compare } = new Intl.Collator(formatLocale())
  const nameOf = (item: Item) => item.name ?? item.title
  const isLast = (item: Item) => Number(nameOf(item) === 'Other')
  return items.toSorted((a, b) => isLast(a) - isLast(b) || compare(builtInName(nameOf(a)), builtInName(nameOf(b))))
}

/** Many languages write the names of languages small, but not where they head a line. */
const capitalised = (name: string, locale: string) => name.charAt(0).toLocaleUpperCase(locale) + name.slice(1)

/** Countries and languages by their English names. */
function readWorldNames(): Map<string, string | undefined> {
  const locale = formatLocale()
  const namesOf = (type: 'region' | 'language', codes: readonly string[]) => {
    const [english, own] = ['en', locale].map((tag) => new Intl.DisplayNames([tag, 'en'], { type }))
    return codes.map((code) => [english!.of(code)!, capitalised(own!.of(code)!, locale)] as const)
  }
  if (!worldNames.has(locale)) {
    const regions = LETTERS.flatMap((first) => LETTERS.map((second) => first + second))
    worldNames.set(locale, new Map([...namesOf('region', regions), ...namesOf('language', LANGUAGE_CODES)]))
  }
  return worldNames.get(locale)!
}
