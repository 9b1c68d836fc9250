/** In which it is the stored day everywhere, for an author from UTC-10 to UTC+13. */
const HOURS_INTO_THE_DAY = 13

/** What a cell stores of a day: its local midnight, in milliseconds. The month counts from 1. */
export function toStoredDate(year: number, month = 1, day = 1): string {
  return String(localDay(year, month - 1, day).getTime())
}

/** The stored day as one of the reader's own, wherever its author was. */
export function readStoredDate(text?: string | null): Date | undefined {
  const stored = new Date(Number.parseInt(text ?? '', 10))
  if (Number.isNaN(stored.getTime())) return undefined
  const here = localDay(stored.getFullYear(), stored.getMonth(), stored.getDate())
  if (here.getTime() === stored.getTime()) return here
  stored.setUTCHours(stored.getUTCHours() + HOURS_INTO_THE_DAY)
  return localDay(stored.getUTCFullYear(), stored.getUTCMonth(), stored.getUTCDate())
}

function localDay(year: number, month: number, day: number): Date {
  const date = new Date(2000, 0, 1)
  // The constructor would take the years below 100 for 19xx.
  date.setFullYear(year, month, day)
  return date
}
