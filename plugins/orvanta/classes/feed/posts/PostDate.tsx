import { LocalizedDate } from '#ui-kit/elements/states/LocalizedDate.tsx'

export const DATE_FORMAT = 'ddd Do MMM h:mma'

/** A time as the feed writes it: "Mon 1st Jan 3:04pm". */
export function PostDate({ time }: { time?: number }) {
  return <LocalizedDate format={DATE_FORMAT}>{time}</LocalizedDate>
}
