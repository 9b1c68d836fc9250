import type { PlannerEventRecord } from '#tenant-server/contract/planner.ts'
import { listStarts } from './listStarts.ts'
import { DAY, fromWallClock, toWallClock } from './wallClock.ts'

/** A series as one record for each occurrence in and around a time; any other record as it is. */
export function listOccurrences(record: PlannerEventRecord, from: number, to: number): PlannerEventRecord[] {
  const { recurrenceRule, recurrenceException = [], timeZone = 'UTC', isAllDay } = record
  if (!recurrenceRule) return [record]
  const write = (time: number) => fromWallClock(time, timeZone, isAllDay)
  const length = toWallClock(record.endDate, timeZone) - toWallClock(record.startDate, timeZone)
  const starts = listStarts({ ...record, recurrenceRule, timeZone }, from - length - DAY, to + DAY)
  return starts
    .map((start) => ({
      ...record,
      startDate: write(start),
      endDate: write(start + length),
      seriesStart: record.startDate,
    }))
    .filter(({ startDate }) => !recurrenceException.includes(startDate))
}
