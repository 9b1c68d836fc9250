import { labelledText } from '#foundation/locale/labelled.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import type { PlannerEventRecord } from '#tenant-server/contract/planner.ts'

type Converted = 'id' | 'eventType' | 'recurrenceRule' | 'recurrenceException' | 'recurrenceId'

/** An event as the calendar shows it and its form loads it. */
export interface PlannerEvent extends Omit<PlannerEventRecord, Converted> {
  /** Its place in the list on show. The school knows it by `calendarId`. */
  id: number
  calendarId: string
  start: Date
  end: Date
  className: string
  eventType: string | null
  resourceTitle: string
  type: string
  isAllDay: boolean
  toolTip: string
  /** Without its prefix. */
  recurrenceRule: string | null
  recurrenceException: string[] | null
  recurrenceId: number | null
  hasAssessment: boolean
  status: string
}

type Answered = Omit<PlannerEventRecord, 'recurrenceId'> &
  Partial<Record<'calendarId' | 'className' | 'type' | 'status', string>> & { recurrenceId?: number | string }

/** Turns the school's records into the calendar's events. */
export const PlannerEventFormatter = {
  formatEventListData(answer?: readonly Answered[] | { data?: readonly Answered[] }): { data: PlannerEvent[] } {
    const wrapped = answer && 'length' in answer ? { data: answer } : answer
    return { ...wrapped, data: wrapped?.data?.map(toEvent) ?? [] }
  },
}

function toEvent(record: Answered, position: number): PlannerEvent {
  // Unlike `Date`, this reads a bare day as the local one.
  const [start, end] = [dayjs(record.startDate).toDate(), dayjs(record.endDate).toDate()]
  const ftime = `${DateFormatter.format(start, 'HOUR')} - ${DateFormatter.format(end, 'HOUR')}`
  const className = record.className ?? record.unitTitle ?? ''
  const recurrenceId = record.recurrenceId === '' ? Number.NaN : Number(record.recurrenceId ?? Number.NaN)
  return {
    ...record,
    id: position,
    calendarId: record.calendarId ?? record.id ?? '',
    start,
    end,
    className,
    eventType: record.eventType ?? null,
    resourceTitle: record.eventTitle ?? '',
    type: record.type?.toLowerCase() ?? 'lesson',
    isAllDay: Boolean(record.isAllDay),
    toolTip: `${ftime},  ${labelledText(record.title, className)}`,
    recurrenceRule: record.recurrenceRule?.replace(/^.*:/s, '') || null,
    recurrenceException: record.recurrenceException?.length ? record.recurrenceException : null,
    recurrenceId: Number.isNaN(recurrenceId) ? null : recurrenceId,
    hasAssessment: 'hasAssessment' in record || record.eventType === 'assessment',
    status: record.unitTrackerStatus ?? record.status ?? '',
  }
}
