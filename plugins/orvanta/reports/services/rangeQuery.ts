import type { Span } from '../model/ReportFilters.ts'

/** A range as the reports of scores are asked for it: in UTC, the hour right after the day. */
export function rangeQuery({ start, end }: Span): { startDate: string; endDate: string } {
  const toText = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', '')
  return { startDate: toText(start), endDate: toText(end) }
}
