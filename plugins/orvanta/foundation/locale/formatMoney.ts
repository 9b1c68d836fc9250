import { formatLocale } from './formatLocale.ts'

/** An amount of a currency, named by its ISO 4217 code, as the page's language writes it. */
export function formatMoney(amount: number, currency: string): string {
  const options = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const
  return new Intl.NumberFormat(formatLocale(), options).format(amount)
}
