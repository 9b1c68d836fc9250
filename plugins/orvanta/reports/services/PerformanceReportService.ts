/*
 * Fetches the scores of a class or a course, both by the same request with another word in its
 * path. The type last asked for is shared by both and outlives the views, so a report that opens
 * later starts with it.
 */
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { ClassPerformance, CoursePerformance } from '#tenant-server/contract/reports.ts'
import { type PerformanceType, REPORT_CONSTANTS } from '../model/REPORT_CONSTANTS.ts'
import type { Entry, Span } from '../model/ReportFilters.ts'
import { rangeQuery } from './rangeQuery.ts'

const { DEFAULT_PERFORMANCE_TYPE, PERFORMANCE_TYPES, PERFORMANCE_FILTER_TYPES } = REPORT_CONSTANTS

interface Options {
  type?: PerformanceType
}

export const PerformanceReportService = {
  /** It holds until another type is asked for. */
  lastType: DEFAULT_PERFORMANCE_TYPE as PerformanceType,

  getReportData: (range: Span, section: Entry, options?: Options) =>
    getScores<ClassPerformance>(PERFORMANCE_FILTER_TYPES.CLASS, section, range, options),

  getReportDataByCourse: (range: Span, course: Entry, options?: Options) =>
    getScores<CoursePerformance>(PERFORMANCE_FILTER_TYPES.COURSE, course, range, options),
}

function getScores<Report>(of: string, { id }: Entry, range: Span, options?: Options): Promise<Report> {
  // A call without a type repeats the last one.
  const type = options?.type ?? PerformanceReportService.lastType
  // Noted before the request goes out, so it holds even if that fails.
  PerformanceReportService.lastType = type
  // ALL is replaced in the query, while the other types are sent as they are.
  const data = { performanceType: type === PERFORMANCE_TYPES.ALL ? '' : type, ...rangeQuery(range) }
  return RestClient.get<Report>({ url: `/report/performance/${of}/${id}`, data })
}
