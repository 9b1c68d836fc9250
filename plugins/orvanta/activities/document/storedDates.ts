const HALF_A_DAY = 12 * 60 * 60_000

/** What a cell stores of a day: its local midnight, in milliseconds. The month counts from 1. */
export function toStoredDate(year: number, month = 1, day = 1): string {
  const date = new Date(2000, 0, 1)
  // The constructor would take the years below 100 for 19xx.
  date.setFullYear(year, month - 1, day)
  return String(date.getTime())
}

/** The stored day around its noon, so that it is the same day for a reader further west than its author. */
export function readStoredDate(text?: string | null): Date | undefined {
  const date = new Date(Number.parseInt(text ?? '', 10) + HALF_A_DAY)
  return Number.isNaN(date.getTime()) ? undefined : date
}
