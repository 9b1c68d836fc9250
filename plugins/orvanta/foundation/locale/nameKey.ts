import { fold } from './fold.ts'

/** The same for all ways to write one name, which the database can look up and sort by: "Week 2" comes before "Week 10". */
export function nameKey(name: string): string {
  return sortable(fold(name))
}

/** Signs count as blanks, and numbers by their value. */
export function sortable(text: string): string {
  return text.replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ').replace(/\d+/g, (digits) => digits.padStart(10, '0'))
}
