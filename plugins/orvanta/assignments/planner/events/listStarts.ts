import { RRule, type Weekday } from 'rrule'
import { DAY, toWallClock } from './wallClock.ts'

/** Of the longest round. */
const DAYS = new Map<number, number>([
  [RRule.DAILY, 1],
  [RRule.WEEKLY, 7],
])

interface Series {
  startDate: string
  recurrenceRule: string
  timeZone: string
}

/**
 * When occurrences of a series begin between two times, all on the wall clock of its zone. The library that writes the rule
 * would count each day since the first, and look for one that never comes, such as 31 February, for thousands of years.
 */
export function listStarts({ startDate, recurrenceRule, timeZone }: Series, from: number, to: number): number[] {
  const first = toWallClock(startDate, timeZone)
  const { freq = RRule.DAILY, interval = 1, count, until, ...days } = RRule.parseString(recurrenceRule)
  const weekdays = [days.byweekday ?? []].flat().map((day) => (day as Weekday).weekday)
  const startsIn = roundsOf(freq, first, { weekdays, monthDay: [days.bymonthday].flat()[0] })
  const last = until ? Math.min(to, toWallClock(until.toISOString(), timeZone)) : to
  const passed = count ? 0 : Math.floor((from - first) / (interval * (DAYS.get(freq) ?? 31) * DAY)) - 1
  const starts: number[] = []
  let left = count ?? Number.POSITIVE_INFINITY
  for (let round = Math.max(passed, 0) * interval; left > 0; round += interval) {
    const { begins, all } = startsIn(round)
    if (begins > last) break
    for (const start of all) {
      if (start < first || start > last || left === 0) continue
      left--
      if (start >= from) starts.push(start)
    }
  }
  return starts
}

type Round = { begins: number; all: number[] }

/** The days, weeks or months from that of the first occurrence on, each with the starts that it may have. */
function roundsOf(
  freq: number,
  first: number,
  { weekdays, monthDay }: { weekdays: number[]; monthDay?: number | null },
): (round: number) => Round {
  const date = new Date(first)
  const hour = first % DAY
  if (freq === RRule.DAILY) {
    return (round) => {
      const begins = first + round * DAY
      return { begins, all: [begins] }
    }
  }
  if (freq === RRule.WEEKLY) {
    const weekday = (date.getUTCDay() + 6) % 7
    const ticked = weekdays.length > 0 ? weekdays.toSorted((one, other) => one - other) : [weekday]
    return (round) => {
      const begins = first + (round * 7 - weekday) * DAY
      return { begins, all: ticked.map((day) => begins + day * DAY) }
    }
  }
  const wanted = monthDay ?? date.getUTCDate()
  return (round) => {
    const begins = Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + round, 1) + hour
    const start = begins + (wanted - 1) * DAY
    return { begins, all: new Date(start).getUTCDate() === wanted ? [start] : [] }
  }
}
