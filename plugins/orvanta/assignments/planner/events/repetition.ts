import { dayjs } from '#foundation/utils/dates.ts'
import { WEEKDAYS, type Weekday } from '#tenant-server/contract/planner.ts'
import { type Recurrence, readRecurrence as readRule, writeRecurrence } from '#tenant-server/contract/recurrence.ts'
import { fromWallClock, toWallClock } from './wallClock.ts'

/** What the form's repetition fields hold, also those that are hidden or switched off. */
export interface Repetition {
  frequency: 'NEVER' | Recurrence['frequency']
  interval: number
  weekdays: readonly Weekday[]
  monthDay: number
  repeatEnd: 'never' | 'count' | 'until'
  count: number
  /** The local midnight of the last day. */
  until: number | null
}

/** No repetition, with the days of the event at hand for when one is chosen. */
export function noRepetition(start: number): Repetition {
  const day = dayjs(start).startOf('day')
  const days = { weekdays: [weekdayOf(start)], monthDay: day.date() }
  return { frequency: 'NEVER', interval: 1, ...days, repeatEnd: 'never', count: 1, until: day.valueOf() }
}

/** The rule of a series that keeps the clocks of the zone; the empty text for none. */
export function getRecurrenceString(repetition: Repetition, timeZone: string): string {
  const { frequency, interval, weekdays, monthDay, repeatEnd, count, until } = repetition
  if (frequency === 'NEVER') return ''
  const lastSecond = () => Date.parse(`${dayjs(until).format('YYYY-MM-DD')}T23:59:59Z`)
  return writeRecurrence({
    frequency,
    interval,
    ...(frequency === 'WEEKLY' && { weekdays: WEEKDAYS.filter((day) => weekdays.includes(day)) }),
    ...(frequency === 'MONTHLY' && { monthDay }),
    ...(repeatEnd === 'count' && { count }),
    ...(repeatEnd === 'until' && until !== null && { until: fromWallClock(lastSecond(), timeZone) }),
  })
}

/** The fields of a stored rule, which comes without its prefix. */
export function readRecurrence(rule: string, start: number, timeZone: string): Repetition {
  const unset = noRepetition(start)
  const { frequency, interval, weekdays = unset.weekdays, monthDay = unset.monthDay, count, until } = readRule(rule)
  const lastDay = until && fromWallClock(toWallClock(until, timeZone), timeZone, true)
  return {
    frequency,
    interval,
    weekdays,
    monthDay,
    repeatEnd: count ? 'count' : until ? 'until' : 'never',
    count: count ?? 1,
    until: lastDay ? dayjs(lastDay).valueOf() : unset.until,
  }
}

/** The event has moved to another day: where the repetition named its day, it names the new one. */
export function followStart(repetition: Repetition, from: number, to: number): Repetition {
  const { weekdays, monthDay, repeatEnd, until } = repetition
  const [before, after] = [weekdayOf(from), weekdayOf(to)]
  return {
    ...repetition,
    weekdays: weekdays.includes(after) ? weekdays : weekdays.map((day) => (day === before ? after : day)),
    monthDay: monthDay === dayjs(from).date() ? dayjs(to).date() : monthDay,
    until: repeatEnd === 'until' ? until : noRepetition(to).until,
  }
}

const weekdayOf = (time: number) => WEEKDAYS[dayjs(time).day()]!
