import { formatLocale } from './formatLocale.ts'

/** Names as they stand in a sentence: "Ana, Ben, and Cem". Where more of them follow, none is the last: "Ana, Ben". */
export function listNames(names: readonly string[], hasMore = false): string {
  const format = new Intl.ListFormat(formatLocale())
  // Else Latin names would turn the order round in a line that is read from right to left.
  const shown = globalThis.document?.dir === 'rtl' ? names.map((name) => `\u2068${name}\u2069`) : names
  return hasMore ? shown.join(format.formatToParts(['A', 'B', 'C'])[1]!.value) : format.format(shown)
}
