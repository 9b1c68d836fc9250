import { formatLocale } from './formatLocale.ts'

/** Names as they stand in a sentence: "Ana, Ben, and Cem". */
export function listNames(names: readonly string[]): string {
  return new Intl.ListFormat(formatLocale()).format(names)
}
