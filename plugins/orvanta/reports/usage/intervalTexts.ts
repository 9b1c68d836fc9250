import { type DateFormat, DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { Unit } from '#tenant-server/contract/reports.ts'

const TICKS: Record<Unit, DateFormat> = { HOUR: 'HOUR', DAY: 'DATE_MONTH', WEEK: 'SHORT_WEEK', MONTH: 'MONTH' }
const TOOLTIPS: Record<Unit, DateFormat> = { HOUR: 'FULL_DATE', DAY: 'SHORT_DATE', WEEK: 'SHORT_WEEK', MONTH: 'MONTH' }

export const tickFormat = (x: string, unit: Unit): string => format(x, TICKS[unit]).split(',')[0]!

export const tooltipDate = (x: string, unit: Unit): string => format(x, TOOLTIPS[unit])

/** A point's `x` is in seconds; that of a week has its start and its end. */
function format(x: string, form: DateFormat): string {
  const [start = 0, end = start] = x.split(',').map((seconds) => 1000 * Number(seconds))
  return DateFormatter.format(form === 'SHORT_WEEK' ? { start, end } : start, form)
}
