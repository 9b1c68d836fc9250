import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { GradedItem } from '#tenant-server/contract/reports.ts'

/** When a column's work was done. The hour tells the runs of one day apart. */
export function describeTime(item: GradedItem): string {
  const days = describeDays(item)
  return item.lastDate ? days : `${days} ${DateFormatter.format(item.date, 'HOUR')}`
}

export function describeDays({ date, lastDate = date }: GradedItem): string {
  const [first, last] = [date, lastDate].map((time) => DateFormatter.format(time, 'SHORT_DATE'))
  return first === last ? first! : stringFormat(lang.report.daterange.label, first, last)
}
