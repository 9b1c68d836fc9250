import { dayjs } from '#foundation/utils/dates.ts'
import { LONGEST_REPEATED } from '#tenant-server/contract/planner.ts'
import { DAY } from '../events/wallClock.ts'

const [FIRST_HOUR, LAST_HOUR] = [6, 23]

/** The values of the form's pickers, which are null while they hold no date. */
export interface EventTimes {
  start: number | null
  end: number | null
  isAllDay: boolean
  allDayDateValue: number | null
  repeats?: boolean
}

/** The keys of the texts that say what is wrong. */
export interface TimeFaults {
  start?: 'startDateRequired' | 'invalidDateRange'
  end?: 'endDateRequired' | 'invalidEndDate' | 'invalidDateRange' | 'tooLongToRepeat'
}

/** What is `stored` already may lie at night, as seen from another time zone. */
export function findTimeFaults(
  { start, end, isAllDay, allDayDateValue, repeats }: EventTimes,
  stored: readonly number[] = [],
): TimeFaults {
  if (isAllDay) return allDayDateValue === null ? { start: 'startDateRequired' } : {}
  const outOfHours = (time: number) => {
    const hour = dayjs(time).hour()
    const isAtNight = hour < FIRST_HOUR || hour > LAST_HOUR
    return isAtNight && !stored.includes(time) ? 'invalidDateRange' : undefined
  }
  const length = start !== null && end !== null ? end - start : 1
  const wrongLength = repeats && length > LONGEST_REPEATED * DAY ? 'tooLongToRepeat' : undefined
  return {
    start: start === null ? 'startDateRequired' : outOfHours(start),
    end: end === null ? 'endDateRequired' : length <= 0 ? 'invalidEndDate' : (wrongLength ?? outOfHours(end)),
  }
}

/** An hour of the day on which a time lies. */
export const atHour = (time: number | Date, hour: number): number => dayjs(time).startOf('day').hour(hour).valueOf()

/** Now, or the first time of today that the form accepts. */
export const soonestStart = (now: number) => Math.max(now, atHour(now, FIRST_HOUR))

/** A new event takes the first hour of the school day. */
export const firstLessonOn = (day: number | Date) => ({ start: atHour(day, 9), end: atHour(day, 10) })
