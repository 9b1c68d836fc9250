import { formatLocale } from '../locale/formatLocale.ts'
import { dayjs } from './dates.ts'
import { shownNow } from './schoolClock.ts'

const HOUR = 3_600_000
const DAY = 24 * HOUR

/** For each unit how long it is, and from how many on the next one is used. */
const UNITS: [unit: Intl.RelativeTimeFormatUnit, length: number, end: number][] = [
  ['second', 1000, 45],
  ['minute', HOUR / 60, 45],
  ['hour', HOUR, 22],
  ['day', DAY, 26],
  ['month', 30.44 * DAY, 11],
  ['year', 365.25 * DAY, Number.POSITIVE_INFINITY],
]

/** How long ago a time was, or how far off it is, in the words of a language: the page's, unless another is named. */
export function fromNow(time: string | number | Date, language = dayjs.locale()): string {
  const date = dayjs(time)
  const distance = date.valueOf() - shownNow()
  const found = UNITS.find(([, length, end]) => Math.abs(Math.round(distance / length)) < end)
  const locale = formatLocale(language)
  // The library has words where the browser only writes "-2 h", and for a date that isn't one.
  if (!found || /^[+-]/.test(new Intl.RelativeTimeFormat(locale).format(-2, 'hour')))
    return date.locale(language).fromNow()
  const [unit, length] = found
  if (unit === 'second') return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(0, unit)
  return new Intl.RelativeTimeFormat(locale).format(Math.round(distance / length), unit)
}
