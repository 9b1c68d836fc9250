/*
 * Asks the server for the three parts of the usage report: header figures, chart series and pages
 * of details. The chart and detail requests share one filter built by toFilter, while the header
 * request also sends the range to compare with. A chart's answer is completed here before it goes
 * back: each series gets its total, and several series also get their sum.
 */
import { post } from '#foundation/rest/post.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { ownTimeZone } from '#foundation/utils/ownTimeZone.ts'
import type {
  Dimension,
  Unit,
  UsageDetails,
  UsageHeader,
  UsageSeries,
  UsageType,
} from '#tenant-server/contract/reports.ts'
import { REPORT_CONSTANTS } from '../model/REPORT_CONSTANTS.ts'
import { type Entry, idsOf, type ReportDateRange } from '../model/ReportFilters.ts'

export interface UsageCriteria {
  filterType: Dimension
  dateRange: ReportDateRange
  idList: readonly Entry[]
}

export interface CountedSeries extends UsageSeries {
  count: number
}

export interface ChartResult {
  data: CountedSeries[]
  /** The sum, where there are several. */
  aggregateData?: CountedSeries
}

export const UsageReportService = {
  getHeaderData: ({ filterType, dateRange, idList }: UsageCriteria) =>
    post<UsageHeader>('/report/usage/allHeaders', {
      filterType,
      idList: idsOf(idList),
      rangeOneStartDate: dateRange.start,
      rangeOneEndDate: dateRange.end,
      rangeTwoStartDate: dateRange.compareStart,
      rangeTwoEndDate: dateRange.compareEnd,
    }),

  // The server groups the points, so it is told the user's time zone and where a week starts (0 is
  // Sunday, 1 is Monday). An answer without data counts as no series.
  async getChartData(criteria: UsageCriteria, usageType: UsageType, intervalType: Unit): Promise<ChartResult> {
    const { data = [] } = await post<{ data?: UsageSeries[] }>(`/report/usage/body/${usageType}`, {
      ...toFilter(criteria),
      intervalType,
      timeZone: ownTimeZone(),
      firstDayOfWeek: dayjs().startOf('week').day(),
    })
    // A single series gets no sum, so sumOf is never called with an empty list.
    return { data: data.map(withCount), aggregateData: data.length > 1 ? withCount(sumOf(data)) : undefined }
  },

  getDetailData: (criteria: UsageCriteria, usageType: UsageType, pageNumber: number, pageSize: number) =>
    post<UsageDetails>(`/report/usage/detail/${usageType}`, { ...toFilter(criteria), pageNumber, pageSize }),
}

function toFilter({ filterType, dateRange, idList }: UsageCriteria) {
  return { filterType, filterIds: idsOf(idList), startDate: dateRange.start, endDate: dateRange.end }
}

/**
 * Points are matched by their place, not by x, and the first series gives the x values. Values of
 * 3, 1 and 2, 5 become 5, 6, which withCount totals to 11.
 */
function sumOf(series: readonly UsageSeries[]): UsageSeries {
  const totalAt = (place: number) => series.reduce((total, { values }) => total + (values[place]?.y ?? 0), 0)
  return {
    id: REPORT_CONSTANTS.AGGREGATE_DATA,
    values: series[0]!.values.map(({ x }, place) => ({ x, y: totalAt(place) })),
  }
}

function withCount(series: UsageSeries): CountedSeries {
  return { ...series, count: series.values.reduce((total, { y }) => total + y, 0) }
}
