import { formatLocale } from './formatLocale.ts'

/** For lists by name, in the alphabet of the page's language: "Pupil 2" comes before "Pupil 10". */
export function compareNames(one: string, other: string): number {
  return one.localeCompare(other, formatLocale(), { numeric: true })
}
