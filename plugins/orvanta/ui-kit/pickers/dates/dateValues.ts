import { type DateValue, fromAbsolute, toCalendarDate, toCalendarDateTime } from '@internationalized/date'
import { ownTimeZone } from '#foundation/utils/ownTimeZone.ts'

export interface DateLimits {
  /** Hours and minutes count too. */
  time?: boolean
  /** Epoch milliseconds; without `time` their whole days are allowed. */
  min?: number | null
  max?: number | null
}

/** The local day or minute that a moment lies in. */
export function toDateValue(moment: number | null | undefined, time = false): DateValue | null {
  if (typeof moment !== 'number' || !Number.isFinite(moment)) return null
  const local = fromAbsolute(moment, ownTimeZone())
  return time ? toCalendarDateTime(local).set({ second: 0, millisecond: 0 }) : toCalendarDate(local)
}

/** The moment at which an entered date begins; none if it is out of its limits, or its year is only begun. */
export function toTime(date: DateValue | null, { time, min, max }: DateLimits): number | null {
  if (!date) return null
  const [first, last] = [toDateValue(min, time), toDateValue(max, time)]
  if (date.year < 1000 || (first && date.compare(first) < 0) || (last && date.compare(last) > 0)) return null
  return date.toDate(ownTimeZone()).getTime()
}
