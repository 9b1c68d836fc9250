/** The locales with texts of their own, beside the US English ones. */
export const LOCALES = [
  'ar',
  'cs',
  'da',
  'de',
  'el',
  'en-GB',
  'es',
  'fi',
  'fr',
  'hu',
  'id',
  'it',
  'ja',
  'kk',
  'lt',
  'lv',
  'ms',
  'nb',
  'nl',
  'pl',
  'pt',
  'ru',
  'sv',
  'th',
  'tr',
  'vi',
  'zh-CN',
  'zh-TW',
] as const

export type Locale = (typeof LOCALES)[number]
export type TranslatedLocale = Exclude<Locale, 'en-GB'>

export const TRANSLATED_LOCALES = LOCALES.filter((locale): locale is TranslatedLocale => locale !== 'en-GB')
