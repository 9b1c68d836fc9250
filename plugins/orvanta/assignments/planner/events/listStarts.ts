/*
 * Turns a recurrence rule into the wall-clock times at which occurrences begin. listStarts walks
 * through rounds of days, weeks or months, and the function that roundsOf builds from the rule
 * gives the candidates of each. The beginning of a round ends the walk, even where rounds have no
 * candidates at all.
 */
import { WEEKDAYS } from '#tenant-server/contract/planner.ts'
import { type Recurrence, readRecurrence } from '#tenant-server/contract/recurrence.ts'
import { DAY, toWallClock } from './wallClock.ts'

/** Of the longest round. */
const DAYS = { DAILY: 1, WEEKLY: 7, MONTHLY: 31 }

interface Series {
  startDate: string
  recurrenceRule: string
  timeZone: string
}

/** When occurrences of a series begin between two times, all on the wall clock of its zone. */
export function listStarts({ startDate, recurrenceRule, timeZone }: Series, from: number, to: number): number[] {
  const first = toWallClock(startDate, timeZone)
  const recurrence = readRecurrence(recurrenceRule)
  const { frequency, interval, count, until } = recurrence
  const startsIn = roundsOf(recurrence, first)
  const last = until ? Math.min(to, toWallClock(until, timeZone)) : to
  // A counted series must walk from its first start, since earlier occurrences use up the count.
  // Otherwise early rounds are skipped, and dividing by the longest month less one round keeps the
  // guess early enough: monthly, 310 days on, gives 310 / 31 - 1 = round 9.
  const passed = count ? 0 : Math.floor((from - first) / (interval * DAYS[frequency] * DAY)) - 1
  const starts: number[] = []
  let left = count ?? Number.POSITIVE_INFINITY
  for (let round = Math.max(passed, 0) * interval; left > 0; round += interval) {
    const { begins, all } = startsIn(round)
    if (begins > last) break
    for (const start of all) {
      // Candidates outside the series use up no count, but those before `from` do.
      if (start < first || start > last || left === 0) continue
      left--
      if (start >= from) starts.push(start)
    }
  }
  return starts
}

type Round = { begins: number; all: number[] }

/** The days, weeks or months from that of the first occurrence on, each with the starts that it may have. */
function roundsOf({ frequency, weekdays, monthDay }: Recurrence, first: number): (round: number) => Round {
  const date = new Date(first)
  const hour = first % DAY
  if (frequency === 'DAILY') {
    return (round) => {
      const begins = first + round * DAY
      return { begins, all: [begins] }
    }
  }
  if (frequency === 'WEEKLY') {
    // Weeks begin on Monday.
    const placeOf = (day: number) => (day + 6) % 7
    const weekday = placeOf(date.getUTCDay())
    const ticked = weekdays?.map((day) => placeOf(WEEKDAYS.indexOf(day))).sort((one, other) => one - other) ?? [weekday]
    return (round) => {
      // A first start on a Wednesday has place 2, so round 0 begins on the Monday two days before
      // it.
      const begins = first + (round * 7 - weekday) * DAY
      return { begins, all: ticked.map((day) => begins + day * DAY) }
    }
  }
  const wanted = monthDay ?? date.getUTCDate()
  return (round) => {
    const begins = Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + round, 1) + hour
    const start = begins + (wanted - 1) * DAY
    // Day 31 in April lands on 1 May, so that month gives no start.
    return { begins, all: new Date(start).getUTCDate() === wanted ? [start] : [] }
  }
}
