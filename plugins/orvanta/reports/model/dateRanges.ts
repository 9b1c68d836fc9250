/*
 * Computes the date ranges of the reports, in milliseconds, along with their labels, units and
 * comparison periods. `getDateRange` evaluates a preset for a given moment, while `describeRange`
 * works out label and units from any two dates. `moveStart` and `moveEnd` adjust a span that the
 * user edits, and `spanBefore` finds the equally long one before it. Calendar steps go through
 * dayjs, since days, months and years differ in length.
 */
import type { Dayjs } from 'dayjs'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { Unit } from '#tenant-server/contract/reports.ts'
import { type DateRangeName, REPORT_CONSTANTS } from './REPORT_CONSTANTS.ts'
import type { ReportDateRange, Span } from './ReportFilters.ts'

const DAY = 86_400_000

interface Preset {
  text: keyof typeof lang.report.daterange
  /**
   * `HOUR` also marks the preset as a single day, see `getDateRange`.
   */
  units: Unit[]
  /** Start and end, then those of the period that it is compared with. */
  times: (now: Dayjs) => Dayjs[]
}

/** The whole day, week or month so many before this one. */
const whole = (now: Dayjs, back: number, unit: 'day' | 'week' | 'month') => {
  // Dayjs shortens a date that doesn't exist: a month before March 31 is February 28 or 29, still
  // in the month that is wanted.
  const then = now.subtract(back, unit)
  return [then.startOf(unit), then.endOf(unit)]
}
const startOfDay = (now: Dayjs, back: number) => now.subtract(back, 'day').startOf('day')
const endOfDay = (now: Dayjs, back: number) => now.subtract(back, 'day').endOf('day')

const PRESETS: Record<DateRangeName, Preset> = {
  TODAY: { text: 'today', units: ['HOUR'], times: (now) => [0, 1].flatMap((back) => whole(now, back, 'day')) },
  YESTERDAY: { text: 'yesterday', units: ['HOUR'], times: (now) => [1, 2].flatMap((back) => whole(now, back, 'day')) },
  LAST_WEEK: {
    text: 'lastWeek',
    units: ['DAY', 'WEEK'],
    times: (now) => [1, 2].flatMap((back) => whole(now, back, 'week')),
  },
  LAST_MONTH: {
    text: 'lastMonth',
    units: ['DAY', 'WEEK'],
    times: (now) => [1, 2].flatMap((back) => whole(now, back, 'month')),
  },
  LAST_7_DAYS: {
    text: 'last7Days',
    units: ['DAY', 'WEEK'],
    // Today counts as one of the seven: on April 30 this starts on April 24, and is compared with
    // April 17 to 23.
    times: (now) => [startOfDay(now, 6), now, startOfDay(now, 13), endOfDay(now, 7)],
  },
  LAST_30_DAYS: {
    text: 'last30Days',
    units: ['DAY', 'WEEK'],
    times: (now) => [startOfDay(now, 30), now, startOfDay(now, 60), endOfDay(now, 31)],
  },
  CUSTOM_DATE_RANGE: {
    text: 'custom',
    units: [],
    times: (now) => [startOfDay(now, 1), now, ...[1, 0].map((back) => startOfDay(now, back).subtract(1, 'year'))],
  },
}

export function getDateRanges(now = schoolNow()): ReportDateRange[] {
  // All ranges share one `now`, so they can't fall on different sides of midnight.
  return REPORT_CONSTANTS.DATE_RANGES.map((name) => getDateRange(name, now))
}

export function getDateRange(name: DateRangeName, now = schoolNow()): ReportDateRange {
  const { units, times, text: key } = PRESETS[name]
  // Each preset returns exactly four times, so the zeros are only there for the type. `Number`
  // turns a Dayjs into milliseconds.
  const [start = 0, end = 0, compareStart = 0, compareEnd = 0] = times(dayjs(now)).map(Number)
  const text = lang.report.daterange[key]
  const singleDay = units.includes('HOUR')
  // The custom range goes by its name instead of its dates.
  const label = name === 'CUSTOM_DATE_RANGE' ? text : singleDay ? longDate(start) : formatSpan(start, end)
  return { name, text, label, start, end, compareStart, compareEnd, singleDay, units }
}

/** The range with the label and the units of its dates. */
export function describeRange<Range extends Span>(range: Range): Range & Pick<ReportDateRange, 'label' | 'units'> {
  const { start, end } = range
  return { ...range, label: createDateRangeLabel(start, end), units: getDateRangeUnits(start, end) }
}

export function createDateRangeLabel(start: number, end: number): string {
  return isOneDay(start, end) ? longDate(start) : formatSpan(start, end)
}

export function getDateRangeUnits(start: number, end: number): Unit[] {
  // Up to 24 hours count as one day, even across midnight.
  if (isOneDay(start, end)) return ['HOUR']
  const days = (end - start) / DAY
  const units: Unit[] = []
  // A calendar month may exceed 28 days: January 1 to 31 is still counted by day.
  const fitsMonth = days <= 28 || dayjs(start).isSame(end, 'month')
  if (fitsMonth) units.push('DAY')
  if (days > 7 && days <= 24 * 7) units.push('WEEK')
  // Either `DAY` or `MONTH` is always added, so the list is never empty. A span of 40 days gives
  // `WEEK` and `MONTH`, one of 200 days `MONTH` alone.
  if (!fitsMonth) units.push('MONTH')
  return units
}

export function formatSpan(start: number, end: number): string {
  return stringFormat(lang.report.daterange.label, longDate(start), longDate(end))
}

/** The span with another first day. It stays within a year and before tomorrow, and the end follows where it has to. */
export function moveStart({ end }: Span, picked: number, now = schoolNow()): Span {
  const start = dayjs(Math.min(picked, now)).startOf('day')
  // Too far back, the start is kept and the end is drawn in to the last day of a year from it:
  // March 10, 2025 gives March 9, 2026.
  if (start.isBefore(dayjs(end).subtract(1, 'year')))
    return { start: +start, end: +start.subtract(1, 'day').endOf('day').add(1, 'year') }
  // A start past the end leaves a span of that one day.
  return { start: +start, end: start.isAfter(end) ? +start.endOf('day') : end }
}

export function moveEnd({ start }: Span, picked: number, now = schoolNow()): Span {
  const end = dayjs(Math.min(picked, now)).endOf('day')
  // The first day of a year that closes with `end`: for April 30, 2027 it is May 1, 2026. An
  // earlier start is moved up to it.
  const earliest = end.add(1, 'day').startOf('day').subtract(1, 'year')
  if (earliest.isAfter(start)) return { start: +earliest, end: +end }
  // An end before the start takes the start along, to the same day.
  return { start: end.isBefore(start) ? +end.startOf('day') : start, end: +end }
}

/** As many days just before the span. */
export function spanBefore({ start, end }: Span): Span {
  // April 10 to 12 are three days, so this gives April 7 to 9.
  return { start: +startOfDay(dayjs(start), countDays({ start, end })), end: +endOfDay(dayjs(start), 1) }
}

/**
 * Both ends count, and the hours don't: from 23:00 to 01:00 the next day makes 2.
 */
export const countDays = ({ start, end }: Span) =>
  dayjs(end).startOf('day').diff(dayjs(start).startOf('day'), 'day') + 1

/** The day on which summer time ends has 25 hours. */
const isOneDay = (start: number, end: number) => end - start <= DAY || dayjs(start).isSame(end, 'day')
const longDate = (time: number) => DateFormatter.format(time, 'MONTH_DATE_YEAR')
