/*
 * Translates between the filters of the page and the criteria under which a report is saved.
 * Saving reduces each choice to its id and cuts the ends of the ranges to whole seconds. Reading
 * takes the names from the saved report and works out the label of the range anew. Both ways go
 * through the same table of lists, so a dimension added there is written and read alike.
 */
import {
  CRITERIA_KEYS,
  type Criteria,
  type Named,
  type SavedReport,
  type WithCriteria,
} from '#tenant-server/contract/reports.ts'
import { courseName } from './courseName.ts'
import { describeRange, spanBefore } from './dateRanges.ts'
import { REPORT_CONSTANTS, type ReportKind } from './REPORT_CONSTANTS.ts'
import { allOption, type Entry, idsOf, type ReportFilters, toEntry } from './ReportFilters.ts'

export interface SavedReportRecord extends WithCriteria<{ id: string }> {
  name: string
  reportType: ReportKind
}

/** In the order in which they are looked for. A comparison of schools keeps no list. */
const LISTS = [
  ['CLASS', 'sections'],
  ['TEACHER', 'teachers'],
  ['COURSE', 'courses'],
] as const

export function toSavedReport(name: string, reportType: ReportKind, filters: ReportFilters): SavedReportRecord {
  const { dateRange, teacher, section, course, compareUsageBy, idList } = filters
  const dates = { startDate: dateRange.start, endDate: wholeSecond(dateRange.end) }
  const ofClass = { ...dates, teacher: idOnly(teacher), section: idOnly(section) }
  if (reportType === 'itemAnalysis') return { name, reportType, itemAnalysisReportCriteria: ofClass }
  if (reportType === 'performance')
    return { name, reportType, performanceReportCriteria: { ...ofClass, course: idOnly(course) } }
  const criteria: Criteria<{ id: string }> = {
    ...dates,
    compareStartDate: dateRange.compareStart,
    compareEndDate: wholeSecond(dateRange.compareEnd),
  }
  // Schools aren't in the table, so nothing is found and the dimension itself isn't saved. Such a
  // report reads back without a comparison.
  const list = LISTS.find(([dimension]) => dimension === compareUsageBy)?.[1]
  // A choice of "all" becomes an empty list, which readComparison turns back into the "all"
  // option.
  if (list && idList) criteria[list] = idsOf(idList).map((id) => ({ id }))
  return { name, reportType, platformUsageReportCriteria: criteria }
}

/** Nothing for a kind that can't be run. */
export function readSavedReport(saved: SavedReport): { reportType: ReportKind; filters: ReportFilters } | undefined {
  const criteria = saved[CRITERIA_KEYS[saved.reportType]]
  if (!criteria) return undefined
  const { startDate: start, endDate: end, teacher, section, course } = criteria
  // Scores are saved without a comparison, but their range may be taken on to the usage report.
  const before = spanBefore({ start, end })
  const { compareStartDate: compareStart = before.start, compareEndDate: compareEnd = before.end } = criteria
  const filters: ReportFilters = {
    dateRange: describeRange({ start, end, compareStart, compareEnd }),
    ...(teacher && { teacher: { id: teacher.id, fullName: teacher.name } }),
    ...(section && { section: { id: section.id, title: section.name } }),
    ...(course && { course: { ...course, name: courseName(course.name) } }),
    ...readComparison(criteria),
  }
  return { reportType: REPORT_CONSTANTS.REPORT_NAMES[saved.reportType], filters }
}

function readComparison(criteria: Criteria<Named>): Pick<ReportFilters, 'compareUsageBy' | 'idList'> {
  for (const [dimension, list] of LISTS) {
    // A missing list passes on to the next dimension, but an empty one is still a list and ends
    // the search: it stands for "all". With teachers: [] the result is TEACHER with the single
    // "all" entry.
    const entries = criteria[list]?.map(({ id, name }) =>
      toEntry(dimension, id, dimension === 'COURSE' ? courseName(name) : name),
    )
    if (entries) return { compareUsageBy: dimension, idList: entries.length ? entries : [allOption(dimension)] }
  }
  return {}
}

/**
 * Without a choice the key is still written, with null as its value.
 */
const idOnly = (entry?: Entry) => (entry ? { id: entry.id } : null)
/**
 * Drops the milliseconds: an end at 23:59:59.999 is saved as 23:59:59.000.
 */
const wholeSecond = (time: number) => time - (time % 1000)
