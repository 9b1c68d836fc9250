import { formatLocale } from './formatLocale.ts'

/** An amount of a currency, named by its ISO 4217 code, as the page's language writes it. */
export function formatMoney(amount: number, currency: string): string {
  const options = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const
  const text = new Intl.NumberFormat(formatLocale(), options).format(amount)
  // Arabic writes "US$", and the sign would leave its letters for the end of the line.
  return text.replace(/[A-Z]\p{Sc}/u, '$&\u200e')
}
