import { formatMoney } from './formatMoney.ts'

export interface FormatCurrencyProps {
  /** ISO 4217 code */
  currency: string
  children: number
}

/** Shows an amount of money as the language of the page writes it. */
export function FormatCurrency({ currency, children }: FormatCurrencyProps) {
  return <span>{formatMoney(children, currency)}</span>
}
