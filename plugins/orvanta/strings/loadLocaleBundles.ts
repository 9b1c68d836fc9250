import { LOCALES, type Locale } from './locales.ts'
import { isTranslatedInto } from './slots.ts'
import { type TextTree, translate, type Wording } from './translate.ts'

/** The US English texts with a flag for every other locale. */
export type RootBundle = { root: TextTree } & Record<Locale, true>
export type Bundle = RootBundle | TextTree

/** The texts of a locale, in the order in which they are laid over each other. A locale without texts gets the root alone. */
export async function loadLocaleBundles(locale: string): Promise<Bundle[]> {
  const code = isLocale(locale) ? locale : locale.split('-', 1)[0]!
  if (!isLocale(code)) return [await loadRoot()]
  if (code === 'en-GB') return Promise.all([loadRoot(), import('./en-GB.json').then((module) => module.default)])

  const [rootBundle, wording] = await Promise.all([loadRoot(), loadWording(code)])
  return [rootBundle, translate(rootBundle.root, wording, (path) => isTranslatedInto(code, path))]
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
