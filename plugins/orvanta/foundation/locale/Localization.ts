import { loadLocaleBundles } from '#strings/loadLocaleBundles.ts'
import { readLater } from '#strings/readLater.ts'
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
    const layers = bundles.map(
      (bundle) => (isPlainObject(bundle.root) ? bundle.root : bundle) as Record<string, object>,
    )
    const areas = Object.keys(layers[0]!)
    readLater(
      areas.map((area) => [area, () => layers.map((layer) => layer[area] ?? {}).reduce(overlay)]),
      lang,
    )
    return locale
  },
}

async function loadDateLocale(): Promise<void> {
  const { setDateLocale } = await import('../utils/dates.ts')
  await setDateLocale(LocaleStore.getDateLanguageId())
}

/**
 * One tree laid over another: records key by key, texts and lists whole. Neither is changed, and what only one of them has
 * isn't copied, as the texts are many.
 */
function overlay(lower: object, upper: object): object {
  const result: Record<string, unknown> = { ...lower }
  for (const [key, value] of Object.entries(upper)) {
    const existing = result[key]
    result[key] = isPlainObject(existing) && isPlainObject(value) ? overlay(existing, value) : value
  }
  return result
}
