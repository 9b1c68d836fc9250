import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { latinSigns } from '#foundation/locale/latinSigns.ts'
import { UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { readStoredDate, toStoredDate } from '../../document/storedDates.ts'

/** How the text of a date or year cell and its stored form turn into each other. */
export interface TimeFormat {
  show(stored?: string | null): string
  /** What the field shows after an edit. */
  edit(typed: string, shown: string): string
  /** Nothing for a text that isn't valid. */
  store(text: string): string | undefined
}

const PARTS = ['year', 'month', 'day'] as const
type Part = (typeof PARTS)[number]

const padded = (value: number, length: number) => String(value).padStart(length, '0')

export const YEAR_FORMAT: TimeFormat = {
  show(stored) {
    const date = readStoredDate(stored)
    return date ? padded(date.getFullYear(), 4) : ''
  },
  edit: (typed) => latinSigns(typed, UNKNOWN_SIGNS),
  store: (text) => (/^\d{4}$/.test(text) ? toStoredDate(Number(text)) : undefined),
}

/** The example of a date. */
export const MOON_LANDING = toStoredDate(1969, 7, 20)

/** Dates with their parts in the order of a language: the page's, unless another is named. */
export function dateFormat(language?: string): TimeFormat & { arrange(parts: Record<Part, string>): string } {
  const { order, sign } = findOrder(language)
  const arrange = (parts: Record<Part, string>) => order.map((part) => parts[part]).join(sign)
  const pattern = new RegExp(`^\\s*${order.map((part) => `(\\d{${part === 'year' ? 4 : '1,2'}})`).join(`\\${sign}`)}$`)
  return {
    arrange,
    show(stored) {
      const date = readStoredDate(stored)
      if (!date) return ''
      return arrange({
        year: YEAR_FORMAT.show(stored),
        month: padded(date.getMonth() + 1, 2),
        day: padded(date.getDate(), 2),
      })
    },
    edit: (typed, shown) => (typed.startsWith(shown) ? complete(latinSigns(typed, UNKNOWN_SIGNS), order, sign) : typed),
    store(text) {
      const numbers = pattern.exec(text)?.slice(1).map(Number) ?? []
      const [year = 0, month = 0, day = 0] = PARTS.map((part) => numbers[order.indexOf(part)])
      const stored = toStoredDate(year, month, day)
      // A day that the month doesn't have lands in another month.
      return readStoredDate(stored)?.getMonth() === month - 1 ? stored : undefined
    },
  }
}

function findOrder(language?: string): { order: Part[]; sign: string } {
  const format = new Intl.DateTimeFormat(formatLocale(language), { year: 'numeric', month: '2-digit', day: '2-digit' })
  const parts = format.formatToParts(new Date(0))
  const order = parts.flatMap(({ type }) => PARTS.filter((part) => part === type))
  return { order, sign: parts.map(({ value }) => /[/.-]/.exec(value)?.[0]).find(Boolean) ?? '/' }
}

/** Writes the signs between the parts, and the zeros before single digits. */
function complete(text: string, order: readonly Part[], sign: string): string {
  let [written, rest] = ['', text]
  for (const [index, part] of order.entries()) {
    const length = part === 'year' ? 4 : 2
    const [found = '', digits = ''] = new RegExp(`^\\W*(\\d{1,${length}})`).exec(rest) ?? []
    rest = rest.slice(found.length)
    if (!digits) return index === 0 ? text : written
    if (digits.length < length && !/^\W/.test(rest)) return rest ? text : written + digits
    written += digits.padStart(2, '0') + (index < order.length - 1 ? sign : '')
  }
  return written + (/^\d*/.exec(rest)?.[0] ?? '')
}
