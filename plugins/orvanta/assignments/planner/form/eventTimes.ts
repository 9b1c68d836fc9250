import { dayjs } from '#foundation/utils/dates.ts'

const [FIRST_HOUR, LAST_HOUR] = [6, 23]

/** The values of the form's pickers, which are null while they hold no date. */
export interface EventTimes {
  start: number | null
  end: number | null
  isAllDay: boolean
  allDayDateValue: number | null
}

/** The keys of the texts that say what is wrong. */
export interface TimeFaults {
  start?: 'startDateRequired' | 'invalidDateRange'
  end?: 'endDateRequired' | 'invalidEndDate' | 'invalidDateRange'
}

/** What is `stored` already may lie at night, as seen from another time zone. */
export function findTimeFaults(
  { start, end, isAllDay, allDayDateValue }: EventTimes,
  stored: readonly number[] = [],
): TimeFaults {
  if (isAllDay) return allDayDateValue === null ? { start: 'startDateRequired' } : {}
  const outOfHours = (time: number) => {
    const hour = dayjs(time).hour()
    const isAtNight = hour < FIRST_HOUR || hour > LAST_HOUR
    return isAtNight && !stored.includes(time) ? 'invalidDateRange' : undefined
  }
  const isBackwards = start !== null && end !== null && end <= start
  return {
    start: start === null ? 'startDateRequired' : outOfHours(start),
    end: end === null ? 'endDateRequired' : isBackwards ? 'invalidEndDate' : outOfHours(end),
  }
}

/** An hour of the day on which a time lies. */
export const atHour = (time: number | Date, hour: number): number => dayjs(time).startOf('day').hour(hour).valueOf()

/** Now, or the first time of today that the form accepts. */
export const soonestStart = (now: number) => Math.max(now, atHour(now, FIRST_HOUR))

/** A new event takes the first hour of the school day. */
export const firstLessonOn = (day: number | Date) => ({ start: atHour(day, 9), end: atHour(day, 10) })
