import { dayjs } from '#foundation/utils/dates.ts'
import { datesAs } from '#foundation/utils/datesAs.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { LocalizedDate } from '#ui-kit/elements/states/LocalizedDate.tsx'

export const DATE_FORMAT = 'ddd Do MMM h:mma'
const PARTS = { weekday: 'short', day: 'numeric', month: 'short', hour: 'numeric', minute: '2-digit' } as const

/** A time as the feed writes it: "Mon 1st Jan 3:04pm". Other languages have a clock and an order of their own. */
export function PostDate({ time }: { time?: number }) {
  const isOfOtherYear = time !== undefined && !dayjs(time).isSame(dayjs(schoolNow()), 'year')
  const withYear = (format: string) => (isOfOtherYear ? format.replace('MMM', 'MMM YYYY') : format)
  if (time === undefined || dayjs.locale().startsWith('en'))
    return <LocalizedDate format={withYear(DATE_FORMAT)}>{time}</LocalizedDate>
  const parts = isOfOtherYear ? { ...PARTS, year: 'numeric' as const } : PARTS
  return <time dateTime={new Date(time).toISOString()}>{datesAs(parts, withYear('ddd, D MMM, LT')).format(time)}</time>
}
