import { compareNames } from '#foundation/locale/compareNames.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import type { PlannerEventRecord } from '#tenant-server/contract/planner.ts'
import { listOccurrences } from '../events/listOccurrences.ts'

/** An event on one day, with those of its two times that fall on it. */
export interface DayEntry {
  event: PlannerEventRecord
  starts?: Date
  ends?: Date
}

export interface CalendarDay {
  /** Its local midnight. */
  date: Date
  entries: DayEntry[]
}

export const isDelivery = ({ eventType }: { eventType?: string | null }): boolean => eventType === 'assignment'

/** The seven days from a local midnight, each with what takes the whole of it first and the rest by time. */
export function layOutWeek(records: readonly PlannerEventRecord[], firstDay: number): CalendarDay[] {
  const dayAt = (index: number) => dayjs(firstDay).add(index, 'day').toDate()
  const occurrences = records.flatMap((record) => listOccurrences(record, firstDay, dayAt(7).getTime()))
  // Unlike `Date`, this reads a bare day as the local one.
  const events = occurrences.map((event) => ({
    event,
    start: dayjs(event.startDate).toDate(),
    end: dayjs(event.endDate).toDate(),
  }))
  const timeOf = ({ starts, ends }: DayEntry) => (starts ?? ends)?.getTime() ?? 0
  return Array.from({ length: 7 }, (_, index) => ({
    date: dayAt(index),
    entries: events
      .flatMap((event) => entryOn(event, dayAt(index), dayAt(index + 1)) ?? [])
      .sort((one, other) => timeOf(one) - timeOf(other) || compareNames(one.event.title, other.event.title)),
  }))
}

interface Planned {
  event: PlannerEventRecord
  start: Date
  end: Date
}

function entryOn({ event, start, end }: Planned, midnight: Date, nextMidnight: Date): DayEntry | undefined {
  if (start >= nextMidnight || end < midnight) return undefined
  if (event.isAllDay) return { event }
  const starts = start >= midnight ? start : undefined
  const ends = end < nextMidnight ? end : undefined
  return isDelivery(event) && !starts && !ends ? undefined : { event, starts, ends }
}
