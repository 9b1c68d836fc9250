import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { LocalizedDate } from '#ui-kit/elements/states/LocalizedDate.tsx'

export const DATE_FORMAT = 'ddd Do MMM h:mma'

/** A time as the feed writes it: "Mon 1st Jan 3:04pm". Other languages have a clock and an order of their own. */
export function PostDate({ time }: { time?: number }) {
  const locale = formatLocale()
  if (time === undefined || locale.startsWith('en')) return <LocalizedDate format={DATE_FORMAT}>{time}</LocalizedDate>
  const parts = { weekday: 'short', day: 'numeric', month: 'short', hour: 'numeric', minute: '2-digit' } as const
  return <time dateTime={new Date(time).toISOString()}>{new Date(time).toLocaleString(locale, parts)}</time>
}
