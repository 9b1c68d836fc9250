import { LOCALES, type Locale } from './locales.ts'
import { readLater } from './readLater.ts'
import { isTranslatedInto } from './slots.ts'
import { type TextTree, translate, type Wording } from './translate.ts'

/** The US English texts with a flag for every other locale. */
export type RootBundle = { root: Record<string, TextTree> } & Record<Locale, true>
export type Bundle = RootBundle | TextTree

/** The texts of a locale, in the order in which they are laid over each other. A locale without texts gets the root alone. */
export async function loadLocaleBundles(locale: string): Promise<Bundle[]> {
  const code = findLocale(locale)
  if (!code) return [await loadRoot()]
  if (code === 'en-GB') return Promise.all([loadRoot(), import('./en-GB.json').then((module) => module.default)])

  const [rootBundle, wording] = await Promise.all([loadRoot(), loadWording(code)])
  const isTranslated = (path: string) => isTranslatedInto(code, path)
  const translateArea = (area: string) => translate(rootBundle.root[area]!, wording, isTranslated, `${area}.`)
  const areas = Object.keys(rootBundle.root).filter(isTranslated)
  return [rootBundle, readLater(areas.map((area) => [area, () => translateArea(area)]))]
}

/**
 * A few English texts in the language of a locale, as far as they are translated, for programs that show no screens. What
 * only some of them say otherwise is found by `path`, which leads to them and ends in a dot.
 */
export async function translateInto<Texts extends Record<string, string>>(
  locale: string | undefined,
  english: Texts,
  path = '',
): Promise<Texts> {
  const code = findLocale(locale ?? '')
  return !code || code === 'en-GB'
    ? english
    : { ...english, ...translate(english, await loadWording(code), undefined, path) }
}

/** The locale whose texts a language gets, if any has its own. */
export function findLocale(locale: string): Locale | undefined {
  return [locale, locale.split('-', 1)[0]!].find(isLocale)
}

function isLocale(code: string): code is Locale {
  return (LOCALES as readonly string[]).includes(code)
}

async function loadRoot(): Promise<RootBundle> {
  const { root } = await import('./root.ts')
  const flags = Object.fromEntries(LOCALES.map((locale) => [locale, true])) as Record<Locale, true>
  return { root, ...flags }
}

async function loadWording(locale: Locale): Promise<Wording> {
  const module: { default: Wording } = await import(`./wording/${locale}.json`)
  return module.default
}
