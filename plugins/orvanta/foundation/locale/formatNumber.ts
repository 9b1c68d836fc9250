import { round } from '../utils/numbers.ts'
import { numberSigns } from './numberSigns.ts'

/**
 * With the decimal sign of the page's language, and digits in one piece. `decimals` are always written, and no more. It
 * also takes a number in the form in which it is kept.
 */
export function formatNumber(value: number | string, decimals?: number, { decimal } = numberSigns()): string {
  const text = decimals === undefined ? String(value) : round(Number(value), -decimals).toFixed(decimals)
  return text.replace('.', decimal)
}
