import { formatLocale } from './formatLocale.ts'

/** With the decimal sign of the page's language, and digits in one piece. `decimals` are always written, and no more. */
export function formatNumber(value: number, decimals?: number): string {
  return value.toLocaleString(formatLocale(), {
    useGrouping: false,
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals ?? 20,
  })
}
