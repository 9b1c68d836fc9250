/*
 * Converts planner records into the events that the calendar shows, and offers helpers to pick
 * fields, search lists and handle dates. `formatEventListData` sends each record through
 * `toEvent`, which copies the record and then overwrites or adds the converted fields, so the
 * others pass through unchanged. The name lists say which fields the pluck helpers keep.
 * `roundHour` and `compareDatesWithoutTime` change the dates they are given, so pass copies where
 * the originals still matter.
 */
import { labelledText } from '#foundation/locale/labelled.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import type { PlannerEventRecord } from '#tenant-server/contract/planner.ts'

/**
 * These are left out of the record's type because the event declares them anew, such as `id`,
 * which turns from text into a number.
 */
type Converted = 'id' | 'eventType' | 'recurrenceRule' | 'recurrenceException' | 'recurrenceId'

/** An event as the calendar shows it and its form loads it. */
export interface PlannerEvent extends Omit<PlannerEventRecord, Converted> {
  /** Its place in the list on show. The school knows it by `calendarId`. */
  id: number
  /**
   * Falls back to the record's own `id`, which the position in the list replaces.
   */
  calendarId: string
  start: Date
  end: Date
  ftime: string
  fdate: string
  /**
   * The record's own class name, else its unit title, else empty.
   */
  className: string
  eventType: string | null
  resourceTitle: string
  type: string
  isAllDay: boolean
  /**
   * For example `9:00 AM - 10:00 AM,  Lab: 5B`.
   */
  toolTip: string
  isDeliverableEvent: boolean
  /** Without its prefix. */
  recurrenceRule: string | null
  recurrenceException: string[] | null
  /**
   * Null when the record has none, or one that is not a number.
   */
  recurrenceId: number | null
  /**
   * True for the type `assessment`, and also when the record has this field at all, whatever its
   * value.
   */
  hasAssessment: boolean
  /**
   * The unit tracker's status wins over the record's own.
   */
  status: string
}

type Answered = Omit<PlannerEventRecord, 'recurrenceId'> &
  Partial<Record<'calendarId' | 'className' | 'type' | 'status', string>> & { recurrenceId?: number | string }

/**
 * Splits at each single space, so a doubled space in a list would add an empty name.
 */
const fields = (names: string) => names.split(' ')
const SERIES = 'recurrenceException recurrenceRule recurrenceId'

/**
 * Also what `pluckProperties` keeps when no names are given.
 */
const fieldList = fields(
  'start end eventId ftime fdate className unitType unitId calendarId repeat resourceTitle toolTip title isAllDay ' +
    `eventType ${SERIES} recurrenceHeadId isPublic id eventProtected timeZone seriesStart lastUpdatedOn`,
)

/** Turns the school's records into the calendar's events. */
export const PlannerEventFormatter = {
  fieldList,
  serviceFieldList: fields(
    `startDate endDate eventId unitType title eventType unitId id isAllDay resourceTitle ${SERIES} isPublic eventProtected`,
  ),
  eventMinList: fields(
    'start end eventId toolTip title eventType className calendarId unitId unitType resourceTitle isAllDay ' +
      `${SERIES} isPublic id hasAssessment status eventProtected`,
  ),
  assignmentMinList: fields('start end id'),

  formatEventListData(answer?: readonly Answered[] | { data?: readonly Answered[] }): { data: PlannerEvent[] } {
    // A bare list and a wrapped one end in the same shape. Other fields of a wrapper are kept, and
    // no answer gives an empty list.
    const wrapped = answer && 'length' in answer ? { data: answer } : answer
    return { ...wrapped, data: wrapped?.data?.map(toEvent) ?? [] }
  },

  pluckProperties,
  pluckPropertyList: (list: unknown, names: readonly string[]) =>
    Array.isArray(list) ? list.map((entry) => pluckProperties(entry, names)) : [],
  // Drops every falsy value, so `false` and 0 go too.
  scrubBlanksAndNulls: <Source extends object>(source: Source) =>
    Object.fromEntries(Object.entries(source).filter(([, value]) => value)) as Partial<Source>,

  getIndexOf: <Entry>(list: readonly Entry[], field: keyof Entry, value: unknown) =>
    list.findIndex((entry) => entry[field] === value),
  // A miss gives an empty object, so fields can be read without a check but the result is always
  // truthy.
  getItem: <Entry>(list: readonly Entry[], field: keyof Entry, value: unknown): Partial<Entry> =>
    list.find((entry) => entry[field] === value) ?? {},

  /** Sets both dates to their midnight. */
  compareDatesWithoutTime: (one: unknown, other: unknown) =>
    isValidDate(one) && isValidDate(other) && one.setHours(0, 0, 0, 0) === other.setHours(0, 0, 0, 0),
  // 10:29 becomes 10:00 and 10:30 becomes 11:00. From 23:30 on it rolls into the next day. Seconds
  // are left alone.
  roundHour(date: Date): Date {
    date.setHours(date.getHours() + Math.round(date.getMinutes() / 60), 0)
    return date
  },
  isValidDate,
}

function toEvent(record: Answered, position: number): PlannerEvent {
  // Unlike `Date`, this reads a bare day as the local one.
  const [start, end] = [dayjs(record.startDate).toDate(), dayjs(record.endDate).toDate()]
  const ftime = `${DateFormatter.format(start, 'HOUR')} - ${DateFormatter.format(end, 'HOUR')}`
  const className = record.className ?? record.unitTitle ?? ''
  // Empty text is caught first because `Number('')` is 0, which would pass for a real id. NaN
  // stands for none until it becomes null below, and `'12'` becomes 12.
  const recurrenceId = record.recurrenceId === '' ? Number.NaN : Number(record.recurrenceId ?? Number.NaN)
  return {
    ...record,
    id: position,
    calendarId: record.calendarId ?? record.id ?? '',
    start,
    end,
    ftime,
    fdate: DateFormatter.format(start, 'DAY_DATE_MONTH'),
    className,
    eventType: record.eventType ?? null,
    resourceTitle: record.eventTitle ?? '',
    type: record.type?.toLowerCase() ?? 'lesson',
    isAllDay: Boolean(record.isAllDay),
    toolTip: `${ftime},  ${labelledText(record.title, className)}`,
    isDeliverableEvent: Boolean(record.eventId),
    recurrenceRule: record.recurrenceRule?.replace(/^.*:/s, '') || null,
    recurrenceException: record.recurrenceException?.length ? record.recurrenceException : null,
    recurrenceId: Number.isNaN(recurrenceId) ? null : recurrenceId,
    hasAssessment: 'hasAssessment' in record || record.eventType === 'assessment',
    status: record.unitTrackerStatus ?? record.status ?? '',
  }
}

/**
 * Drops undefined values but keeps null ones. With `nullsEmpty`, falsy values and empty lists
 * become null, `false` included.
 */
function pluckProperties<Source extends object>(
  source: Source,
  names = fieldList as readonly string[],
  nullsEmpty = false,
) {
  const isEmpty = (value: unknown) => !value || (Array.isArray(value) && value.length === 0)
  return Object.fromEntries(
    Object.entries(source)
      .filter(([name, value]) => names.includes(name) && value !== undefined)
      .map(([name, value]) => [name, nullsEmpty && isEmpty(value) ? null : value]),
  ) as Partial<Source>
}

function isValidDate(value: unknown): value is Date {
  // A `Date` made from unreadable input is still a `Date`, so its time is checked as well.
  return value instanceof Date && !Number.isNaN(value.getTime())
}
