import { dayjs } from '#foundation/utils/dates.ts'
import { parseDay } from '#tenant-server/contract/classes.ts'

/** In milliseconds; the end is the start of its last second. */
export interface Period {
  startDate: number
  endDate: number
}

export type PeriodName = keyof ReturnType<typeof listPeriods>

/** The periods that a leaderboard offers, in local time. Weeks begin on Monday; what is open ends with this one. */
export function listPeriods(now: number, classStart?: string) {
  const today = dayjs(now).startOf('day')
  const monday = today.subtract((today.day() + 6) % 7, 'day')
  const span = (start: typeof today, unit: 'day' | 'week' | 'month', steps = 0): Period => ({
    startDate: start.add(steps, unit).valueOf(),
    endDate: start.add(steps + 1, unit).valueOf() - 1000,
  })
  const thisWeek = span(monday, 'week')
  return {
    start: { ...thisWeek, startDate: parseDay(classStart) ?? thisWeek.startDate },
    today: { ...thisWeek, startDate: today.valueOf() },
    yesterday: span(today, 'day', -1),
    thisWeek,
    lastWeek: span(monday, 'week', -1),
    thisMonth: span(today.startOf('month'), 'month'),
    lastMonth: span(today.startOf('month'), 'month', -1),
  }
}
