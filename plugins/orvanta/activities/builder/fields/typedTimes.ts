import { readStoredDate, toStoredDate } from '../../document/storedDates.ts'

/** How the text of a date or year cell and its stored form turn into each other. */
export interface TimeFormat {
  show(stored?: string | null): string
  /** What the field shows after an edit. */
  edit(typed: string, shown: string): string
  /** Nothing for a text that isn't valid. */
  store(text: string): string | undefined
}

const padded = (value: number, length: number) => String(value).padStart(length, '0')

export const YEAR_FORMAT: TimeFormat = {
  show(stored) {
    const date = readStoredDate(stored)
    return date ? padded(date.getFullYear(), 4) : ''
  },
  edit: (typed) => typed,
  store: (text) => (/^\d{4}$/.test(text) ? toStoredDate(Number(text)) : undefined),
}

/** Month, day, year. */
export const DATE_FORMAT: TimeFormat = {
  show(stored) {
    const date = readStoredDate(stored)
    return date ? `${padded(date.getMonth() + 1, 2)}/${padded(date.getDate(), 2)}/${YEAR_FORMAT.show(stored)}` : ''
  },
  edit: (typed, shown) => (typed.startsWith(shown) ? formatDate(typed) : typed),
  store(text) {
    const [, month = 0, day = 0, year = 0] = /^\s*(\d{1,2})\/(\d{1,2})\/(\d{4})$/.exec(text)?.map(Number) ?? []
    const stored = toStoredDate(year, month, day)
    // A day that the month doesn't have lands in another month.
    return readStoredDate(stored)?.getMonth() === month - 1 ? stored : undefined
  },
}

function formatDate(text: string): string {
  return text
    .replace(/(?<=^|\W)\d(?=\W)/g, '0$&')
    .replace(/^\s*(\d{2})\W*(\d{2})?\W*(\d{4})?(\d*).*/, '$1/$2/$3$4')
    .replace(/\W*(\W)/g, '$1')
}
