import { numberSigns } from '#foundation/locale/numberSigns.ts'
import { toStoredNumber } from '#foundation/locale/readNumber.ts'
import { plainText } from './plainText.ts'

const NUMBER = /[+\-\u2212]? ?[.,]?\d+(?:[.,' ]\d+)*(?:e[+-]?\d+)?/gi
const CALCULATION = /\\|\^|[\p{L}\d)\]](?:[+\-\u2212]| [+\-\u2212] )/u

/**
 * The one number in a rich text that was written on a page in this language, or nothing: a fraction or a sum must not turn
 * into some other number.
 */
export function toNumberKey(html?: string, signs = numberSigns()): string {
  const text = plainText(html).replaceAll('{,}', ',')
  const [number = '', ...more] = text.match(NUMBER) ?? []
  return more.length > 0 || CALCULATION.test(text.replace(/(\d)e[+-]/gi, '$1')) ? '' : toStoredNumber(number, signs)
}
