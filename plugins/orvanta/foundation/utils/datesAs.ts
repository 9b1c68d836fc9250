import { formatLocale } from '../locale/formatLocale.ts'
import { dayjs } from './dates.ts'

/** Writes dates from these parts in the page's language. For one whose months the browser doesn't know, by the pattern. */
export function datesAs(parts: Intl.DateTimeFormatOptions, pattern: string, locale = formatLocale(dayjs.locale())) {
  // As browsers write the month in Kazakh: "M12".
  if (!/^M\d/.test(new Date(0).toLocaleString(locale, { month: 'long' }))) return new Intl.DateTimeFormat(locale, parts)
  const format = (date: Date | number) => dayjs(date).format(pattern)
  return { format, formatRange: (from: Date, to: Date) => `${format(from)} – ${format(to)}` }
}
