import { formatLocale } from './formatLocale.ts'
import { LocaleStore } from './LocaleStore.ts'

/** Languages whose own way of writing money is used; the others write it as in US English. */
const LANGUAGES = new Set('ar cs da de el en en-GB es fi fr hu it nb nl pl pt ru sv th tr vi zh-CN zh-TW'.split(' '))

export interface FormatCurrencyProps {
  /** ISO 4217 code */
  currency: string
  children: number
}

/** Shows an amount of money as the chosen locale writes it. */
export function FormatCurrency({ currency, children }: FormatCurrencyProps) {
  const language = LocaleStore.getLanguageId()
  const locale = LANGUAGES.has(language) ? language : 'en'
  return <span>{new Intl.NumberFormat(formatLocale(locale), { style: 'currency', currency }).format(children)}</span>
}
