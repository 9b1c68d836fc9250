/*
 * Cuts a period into the hours, days, weeks or months of a reader's time zone. `listIntervals`
 * picks a function that gives the start of the nth interval, and asks it for one start after
 * another until the period is covered. The first interval may begin before the period and the last
 * may end after it.
 */
import { type CalendarDate, fromAbsolute, getDayOfWeek, startOfMonth, toCalendarDate } from '@internationalized/date'
import { MOST_INTERVALS, REPORT_REFUSALS, type Unit } from '../../../contract/reports.ts'
import { refusal } from '../../http/refusal.ts'
import type { Period } from './period.ts'

export interface Calendar {
  timeZone: string
  /** Sunday is 0. */
  firstDayOfWeek: number
}

const HOUR = 3_600_000

/** Every hour, day, week or month of the reader's calendar that touches the period. */
export function listIntervals({ from, until }: Period, unit: Unit, calendar: Calendar): Period[] {
  const startAfter = unit === 'HOUR' ? hourStarts(from, calendar) : dayStarts(from, unit, calendar)
  const intervals: Period[] = []
  for (let start = startAfter(0); start < until; start = intervals.at(-1)!.until) {
    // Exactly `MOST_INTERVALS` are allowed; the refusal comes when one more would be needed.
    if (intervals.length === MOST_INTERVALS) throw refusal(400, REPORT_REFUSALS.tooManyIntervals).at('intervalType')
    // The end is the start of the next interval, and the loop goes on from there, so there are
    // neither gaps nor overlaps.
    intervals.push({ from: start, until: startAfter(intervals.length + 1) })
  }
  return intervals
}

export function isTimeZone(timeZone: string): boolean {
  try {
    // The constructor throws on a zone it doesn't know, and that is the whole test.
    return Boolean(new Intl.DateTimeFormat('en', { timeZone }))
  } catch {
    return false
  }
}

/** Hours are counted as they pass, so that a day has 23 or 25 when the clocks change. */
function hourStarts(from: number, { timeZone }: Calendar) {
  const { minute, second, millisecond } = fromAbsolute(from, timeZone)
  // 10:00Z is 15:30 in Kolkata, so the first hour starts 30 minutes earlier, at 09:30Z.
  const first = from - (minute * 60 + second) * 1000 - millisecond
  return (count: number) => first + count * HOUR
}

function dayStarts(from: number, unit: Exclude<Unit, 'HOUR'>, { timeZone, firstDayOfWeek }: Calendar) {
  const day = toCalendarDate(fromAbsolute(from, timeZone))
  // Days since the week began. With weeks from Monday (1), a Sunday gives (0 - 1 + 7) % 7 = 6;
  // adding 7 keeps the remainder from being negative.
  const intoWeek = (getDayOfWeek(day, 'en-US', 'sun') - firstDayOfWeek + 7) % 7
  const steps: Record<typeof unit, (count: number) => CalendarDate> = {
    DAY: (days) => day.add({ days }),
    WEEK: (weeks) => day.add({ days: 7 * weeks - intoWeek }),
    // Going to the 1st before adding keeps a 31st from being cut to the end of a shorter month.
    MONTH: (months) => startOfMonth(day).add({ months }),
  }
  // Days are added on the calendar and only then turned into a moment, so a day of 23 or 25 hours
  // doesn't shift the starts after it.
  return (count: number) => steps[unit](count).toDate(timeZone).getTime()
}
