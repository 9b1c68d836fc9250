import { loadLocaleBundles } from '#strings/loadLocaleBundles.ts'
import { isPlainObject } from '../utils/isPlainObject.ts'
import '../utils/startHash.ts'
import { LocaleStore } from './LocaleStore.ts'
import { lang } from './lang.ts'

export const Localization = {
  lang,
  LocaleStore,

  /** Fills `lang` with the locale's texts; what the locale lacks stays US English. */
  async initialize(locale: string): Promise<string> {
    const [bundles] = await Promise.all([loadLocaleBundles(locale), loadDateLocale()])
    for (const bundle of bundles) merge(lang, isPlainObject(bundle.root) ? bundle.root : bundle)
    return locale
  },
}

async function loadDateLocale(): Promise<void> {
  const { setDateLocale } = await import('../utils/dates.ts')
  await setDateLocale(LocaleStore.getLanguageId())
}

/** Lays one tree over another in place: records key by key, texts and lists whole. */
function merge(target: object, source: object): void {
  const into = target as Record<string, unknown>
  for (const [key, value] of Object.entries(source)) {
    const existing = into[key]
    if (isPlainObject(existing) && isPlainObject(value)) merge(existing, value)
    else into[key] = isPlainObject(value) ? structuredClone(value) : value
  }
}
