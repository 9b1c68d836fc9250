import { formatLocale } from './formatLocale.ts'
import { LocaleStore } from './LocaleStore.ts'

/** Languages whose own way of writing money is used; the others write it as in US English. */
const LANGUAGES = new Set('ar cs da de el en en-GB es fi fr hu it nb nl pl pt ru sv th tr vi zh-CN zh-TW'.split(' '))

/** An amount of a currency, named by its ISO 4217 code, as the chosen locale writes it. */
export function formatMoney(amount: number, currency: string): string {
  const language = LocaleStore.getLanguageId()
  const locale = formatLocale(LANGUAGES.has(language) ? language : 'en')
  return new Intl.NumberFormat(locale, { style: 'currency', currency }).format(amount)
}
