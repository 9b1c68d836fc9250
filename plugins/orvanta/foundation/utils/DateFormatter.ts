/*
 * Turns a date, a week or a number of seconds into text by a named kind. `format` answers missing
 * values itself and sends the rest to one of three helpers. Day and month texts are derived from
 * the full date of the locale by cutting out the year, and week texts are in turn put together
 * from those. The locale is read from `dayjs` at each call, so it must be set beforehand.
 */
import { lang } from '../locale/lang.ts'
import { dayjs } from './dates.ts'
import { fromNow } from './fromNow.ts'
import { schoolNow } from './schoolTime.ts'

const FORMAT = {
  FROM_NOW: 'FROM_NOW',
  INTERVAL: 'INTERVAL',
  HOUR: 'HOUR',
  MINUTE: 'MINUTE',
  DAY: 'DAY',
  MONTH: 'MONTH',
  DATE_MONTH: 'DATE_MONTH',
  MONTH_DATE_YEAR: 'MONTH_DATE_YEAR',
  DAY_DATE_MONTH: 'DAY_DATE_MONTH',
  SHORT_WEEK: 'SHORT_WEEK',
  FULL_DATE: 'FULL_DATE',
  SHORT_DATE: 'SHORT_DATE',
  DAY_AND_HOUR: 'DAY_AND_HOUR',
} as const

export type DateFormat = keyof typeof FORMAT
export type DateValue = string | number | Date
export interface Week {
  start: DateValue
  end: DateValue
}

/**
 * A kind that is neither here nor a case in `formatDate` gets the pattern 'L LTS', as `FULL_DATE`
 * does.
 */
const PATTERNS: Partial<Record<DateFormat, string>> = {
  HOUR: 'LT',
  MINUTE: 'LTS',
  SHORT_DATE: 'l',
  DAY_AND_HOUR: 'llll',
  DAY: 'dddd',
  MONTH: 'MMMM',
}

/** The named date and time formats of the interface, in the chosen locale. */
export const DateFormatter = {
  FORMAT,

  // No time, or 0, counts as past. The current moment itself doesn't yet.
  isInThePast: (time?: number | null): boolean => !time || time < schoolNow(),

  /** `INTERVAL` takes seconds and reads its units from the interface texts, `SHORT_WEEK` takes a week. */
  format(value: DateValue | Week | null | undefined, kind?: DateFormat, texts?: unknown): string {
    // This comes before the kind is looked at, so 0 and '' give this text for every kind.
    if (!value) return lang.core?.time.none ?? 'N/A'
    if (kind === 'INTERVAL') return formatInterval(Number(value), texts)
    if (kind === 'SHORT_WEEK') return formatWeek(value as Week)
    return formatDate(value as DateValue, kind)
  },
}

/**
 * Calls itself for the compound kinds: `DAY_DATE_MONTH` needs `DATE_MONTH`, which needs
 * `MONTH_DATE_YEAR`. A change to the pattern of the last therefore shows in all three and in the
 * weeks.
 */
function formatDate(value: DateValue, kind?: DateFormat): string {
  const date = dayjs(value)
  switch (kind) {
    case 'FROM_NOW':
      return fromNow(value)
    case 'MONTH_DATE_YEAR':
      return date.format(dayjs.locale() === 'sv' ? 'YYYY MMMM DD' : 'LL')
    case 'DATE_MONTH':
      return withoutYear(formatDate(value, 'MONTH_DATE_YEAR'), date.year())
    case 'DAY_DATE_MONTH':
      return `${formatDate(value, 'DAY')}, ${formatDate(value, 'DATE_MONTH')}`
    default:
      return date.format((kind && PATTERNS[kind]) ?? 'L LTS')
  }
}

/** Also drops the word or sign that some languages write with the year: "de 2026", "2026年", "2026 г.". */
function withoutYear(date: string, year: number): string {
  // '3 de mayo de 2026' loses ' de 2026', and '2026 maj 03' keeps a space in front that `trim`
  // removes. A comma before the year stays: 'May 3, 2026' becomes 'May 3,'.
  return date.replace(new RegExp(`( de| năm)? ?${year}(年|\\.)?( gada| m\\.| г\\.)?`), '').trim()
}

function formatInterval(seconds: number, texts: unknown): string {
  const units = (texts as { core?: { time?: Record<string, string> } } | undefined)?.core?.time
  const { hour = 'h', minute = 'm', second = 's' } = units ?? {}
  const parts: [number, string][] = [
    [Math.floor(seconds / 3600), hour],
    [Math.floor((seconds % 3600) / 60), minute],
    [Math.floor(seconds % 60), second],
  ]
  // 3661 seconds make 1, 1 and 1, so '1h 1m 1s'. Hours have no upper limit, as days aren't split
  // off.
  return parts.map(([count, unit]) => (count ? count + unit : '')).join(' ')
}

/** Names the month once where the week lies in one: "3 - 9 May", "May 3 - 9". */
function formatWeek({ start, end }: Week): string {
  // English leaves a comma after the day, which would end up in the middle of the range.
  const dates = [start, end].map((date) => formatDate(date, 'DATE_MONTH').replace(',', ''))
  const [[first = '', ...firstRest], [last = '', ...lastRest]] = dates.map((date) => date.split(' ')) as [
    string[],
    string[],
  ]
  const [firstWords, lastWords] = [firstRest.join(' '), lastRest.join(' ')]
  // Tells '3 May' and '3. Mai' from 'May 3'. A Japanese date has no spaces, so it is one word and
  // counts as not starting with the day.
  const isDayFirst = /^\d+\.?$/.test(first)
  if (isDayFirst && firstWords === lastWords) return `${first} - ${last} ${lastWords}`
  // 'May 3' and 'May 9' share their first word and give 'May 3 - 9'. Without the check of
  // `firstWords`, two equal dates of a single word would lose the second one.
  if (!isDayFirst && firstWords && first === last) return `${first} ${firstWords} - ${lastWords}`
  return dates.join(' - ')
}
