import { formatLocale } from './formatLocale.ts'

/** Names as they stand in a sentence: "Ana, Ben, and Cem". Where more of them follow, none is the last: "Ana, Ben". */
export function listNames(names: readonly string[], hasMore = false): string {
  const format = new Intl.ListFormat(formatLocale())
  return hasMore ? names.join(format.formatToParts(['A', 'B', 'C'])[1]!.value) : format.format(names)
}
