import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { readerLanguage } from '../store/readerLanguage.ts'

let language: string | undefined
let collator = new Intl.Collator('en', { numeric: true })

/** For lists by name, in the alphabet of the page that asks: "Pupil 2" comes before "Pupil 10". */
export function compareNames(one: string, other: string): number {
  const asked = readerLanguage.getStore()
  if (asked !== language) {
    language = asked
    collator = new Intl.Collator(formatLocale(asked ?? 'en'), { numeric: true })
  }
  return collator.compare(one, other)
}
