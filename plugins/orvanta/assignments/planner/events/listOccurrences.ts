import { RRule } from 'rrule'
import type { PlannerEventRecord } from '#tenant-server/contract/planner.ts'
import { DAY, fromWallClock, toWallClock } from './wallClock.ts'

/** A series as one record for each occurrence in and around a time; any other record as it is. */
export function listOccurrences(record: PlannerEventRecord, from: number, to: number): PlannerEventRecord[] {
  const { recurrenceRule, recurrenceException = [], timeZone = 'UTC', isAllDay } = record
  if (!recurrenceRule) return [record]
  // The library's own zones are right only on a machine that runs on UTC, so it counts on the wall clock.
  const wall = (text: string) => toWallClock(text, timeZone)
  const write = (time: number) => fromWallClock(time, timeZone, isAllDay)
  const first = wall(record.startDate)
  const length = wall(record.endDate) - first
  const { until, ...options } = RRule.parseString(recurrenceRule)
  const rule = new RRule({ ...options, dtstart: new Date(first), until: until && new Date(wall(until.toISOString())) })
  return rule
    .between(new Date(from - length - DAY), new Date(to + DAY), true)
    .map((start) => ({
      ...record,
      startDate: write(start.getTime()),
      endDate: write(start.getTime() + length),
      seriesStart: record.startDate,
    }))
    .filter(({ startDate }) => !recurrenceException.includes(startDate))
}
