import { formatNumber } from './formatNumber.ts'

/**
 * Fills `{0}`, `{1}` and so on with the values in order. Zero shows as "0", a missing, empty or false value as nothing;
 * a placeholder without a value stays. Decimals are written as in the page's language.
 */
export function stringFormat(template: string, ...values: unknown[]): string {
  return values.reduce<string>((text, value, index) => text.replaceAll(`{${index}}`, () => write(value)), template)
}

function write(value: unknown): string {
  if (typeof value === 'number' && !Number.isNaN(value)) return formatNumber(value)
  return String(value || '')
}

export const StringFormatter = { format: stringFormat }
