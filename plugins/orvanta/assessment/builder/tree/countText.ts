/*
 * Puts a count into the sentence that fits it, with the digits written as the locale has them.
 */
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { type CountPair, getSentence } from '#foundation/locale/getSentence.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

/** Such as "3 questions". */
export function countText(count: number, texts: CountPair): string {
  // The plain number picks the sentence; only the inserted text is formatted, so 1200 reads
  // "1,200" in US English.
  return stringFormat(getSentence(count, texts), count.toLocaleString(formatLocale()))
}
