import { lang } from '#foundation/locale/lang.ts'
import type { Dimension, Unit } from '#tenant-server/contract/reports.ts'
import { type DateRangeName, REPORT_CONSTANTS } from './REPORT_CONSTANTS.ts'

const { FILTER_ALL } = REPORT_CONSTANTS

/** From the first to the last millisecond. */
export interface Span {
  start: number
  end: number
}

export interface ReportDateRange extends Span {
  /** A saved report's range has none. */
  name?: DateRangeName
  text?: string
  label: string
  compareStart: number
  compareEnd: number
  singleDay?: boolean
  /** The preferred one first. */
  units: Unit[]
}

/** A school, teacher, course or class, named by the field that `TEXT_FIELDS` gives for its kind. */
export interface Entry {
  id: string
  name?: string
  fullName?: string
  title?: string
  displayName?: string
  code?: string
  label?: string
}

export interface ReportFilters {
  dateRange: ReportDateRange
  teacher?: Entry
  section?: Entry
  course?: Entry
  compareUsageBy?: Dimension | ''
  idList?: Entry[]
}

export const TEXT_FIELDS = { SCHOOL: 'name', TEACHER: 'fullName', COURSE: 'name', CLASS: 'title' } as const

export function toEntry(dimension: Dimension, id: string, label: string): Entry {
  return { id, [TEXT_FIELDS[dimension]]: label, label }
}

export function allOption(dimension: Dimension): Entry {
  return toEntry(dimension, FILTER_ALL, lang.report.filters.form.allOption[dimension])
}

/** A real choice replaces "all", and choosing "all" clears the others. */
export function settleSelection(chosen: Entry[]): Entry[] {
  if (chosen.length < 2) return chosen
  if (chosen[0]!.id === FILTER_ALL) return chosen.slice(1)
  return chosen.at(-1)!.id === FILTER_ALL ? chosen.slice(-1) : chosen
}

/** None stands for all. */
export function idsOf(idList: readonly Entry[]): string[] {
  return idList[0]?.id === FILTER_ALL ? [] : idList.map(({ id }) => id)
}
