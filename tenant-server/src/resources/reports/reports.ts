/*
 * Declares the report routes as one resource and keeps little more than input shapes and wiring
 * here. A handler first settles what the caller may read, through the require functions or the
 * list of open classes, then passes the result on to be scored, charted or paged. The matter
 * decides how wide that reach is: score routes ask for 'scores', usage searches for 'usage', and
 * each opens all classes by different permissions. Raw dates become a period through toPeriod
 * before a calculation gets them.
 */
import { z } from 'zod'
import { REPORT_CONSTANTS } from '#reports/model/REPORT_CONSTANTS.ts'
import type { DeliveredAssessment, UsageType } from '../../../contract/reports.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import type { Asking } from '../classes/rights.ts'
import { matching, searchQuery } from '../users/entityLists.ts'
import { coursesOf, listTaughtClasses, type ReportedClass, toSlimSection } from './classes.ts'
import { listDeliveries } from './deliveries.ts'
import { isTimeZone } from './intervals.ts'
import { analyseItem, summarizeItems } from './itemAnalysis.ts'
import { reportOnClass, reportOnCourse, type Scoring } from './performance.ts'
import { dateText, time, toPeriod } from './period.ts'
import { listOpenClasses, type Matter, requireClass, requireCourse, requireDelivery, requireNamed } from './rights.ts'
import { chartUsage, compareUsage, detailUsage } from './usage.ts'

const { COMPARE_USAGE_BY, UNITS, USAGE_REPORT_TYPES } = REPORT_CONSTANTS
const SCORE_REPORTS = ['PERFORMANCE_BAND_REPORT', 'ITEM_ANALYSIS_REPORT'] as const

const range = { startDate: dateText, endDate: dateText }
/**
 * The empty string is accepted beside the two real types, and toScoring turns it into no filter.
 */
const scoreQuery = { ...range, performanceType: z.enum(['ASSESSMENT', 'ASSIGNMENT', '']).optional() }
const filterType = z.enum(COMPARE_USAGE_BY)
/**
 * A missing list becomes an empty one, so the handlers need no check for undefined; more than 1000
 * ids are refused.
 */
const ids = z.array(id).max(1000).default([])
const usageQuery = { filterType, filterIds: ids, startDate: time, endDate: time }

type Search = Read<typeof searchQuery>

/** All is computed when it is asked, so that what was deleted counts nowhere. */
export const reports = resource({
  'GET /report/section/slim': {
    access: 'USAGE_REPORT',
    query: searchQuery,
    answer: (call) => findSections(call, 'usage', call.query),
  },
  'POST /report/findCoursesMulti': {
    access: 'USAGE_REPORT',
    body: searchQuery,
    answer: (call) => findCourses(call, 'usage', call.body),
  },
  'POST /report/findSectionsByCode': {
    access: SCORE_REPORTS,
    body: searchQuery,
    answer: (call) => findSections(call, 'scores', call.body),
  },
  'POST /report/findCourses': {
    access: SCORE_REPORTS,
    body: searchQuery,
    answer: (call) => findCourses(call, 'scores', call.body),
  },
  'POST /report/findSectionsByTeacher': {
    access: SCORE_REPORTS,
    body: { id },
    answer: (call) => {
      const { db, body } = call
      // Called for its refusal alone. With a single id, requireNamed either finds that teacher
      // among those open to the caller or throws, so the classes below are never listed for a
      // teacher the caller may not read.
      requireNamed(call, 'scores', 'TEACHER', [body.id])
      return listTaughtClasses(db, body.id).map((one) => toSlimSection(db, one))
    },
  },

  'GET /report/performance/class/:id': {
    access: 'PERFORMANCE_BAND_REPORT',
    query: scoreQuery,
    // Arguments are evaluated before the call, so a class the caller may not read is refused
    // before any scoring starts.
    answer: (call) => reportOnClass(toScoring(call, call.query), requireClass(call, call.params.id)),
  },
  'GET /report/performance/course/:id': {
    access: 'PERFORMANCE_BAND_REPORT',
    query: scoreQuery,
    // requireCourse yields only the readable classes of the course, so a teacher without the wider
    // permission gets figures for the classes they teach, not for the whole course.
    answer: (call) => reportOnCourse(toScoring(call, call.query), requireCourse(call, call.params.id)),
  },

  'GET /report/class/:id/deliveredAssessmentSummary': {
    access: 'ITEM_ANALYSIS_REPORT',
    query: { ...range, ...pageQuery },
    answer: (call) => {
      const { db, query, params } = call
      const deliveries = listDeliveries(db, requireClass(call, params.id).id, toPeriod(query.startDate, query.endDate))
      // toReversed works on a copy and turns the order of listDeliveries round before the page is
      // cut, so the page numbers count from the far end.
      return slicePage(deliveries.toReversed(), query, {
        toWire: ({ token, title, deliveredAt }): DeliveredAssessment => ({
          assessmentToken: token,
          assessmentName: title,
          deliveredDate: deliveredAt,
        }),
      })
    },
  },
  'GET /report/itemAnalysis/assessment/:token/summary': {
    access: 'ITEM_ANALYSIS_REPORT',
    // requireDelivery refuses previews, and a delivery without a class is open to its owner only.
    answer: (call) => ({ items: summarizeItems(call.db, requireDelivery(call, call.params.token)) }),
  },
  'GET /report/itemAnalysis/assessment/:token/activity/:id/details': {
    access: 'ITEM_ANALYSIS_REPORT',
    answer: (call) => analyseItem(call.db, requireDelivery(call, call.params.token), call.params.id),
  },

  'POST /report/usage/allHeaders': {
    access: 'USAGE_REPORT',
    body: {
      filterType,
      idList: ids,
      rangeOneStartDate: time,
      rangeOneEndDate: time,
      rangeTwoStartDate: time,
      rangeTwoEndDate: time,
    },
    answer: (call) => {
      const { body } = call
      const period = toPeriod(body.rangeOneStartDate, body.rangeOneEndDate)
      const comparison = toPeriod(body.rangeTwoStartDate, body.rangeTwoEndDate)
      // The order matters: range one is the period and range two the one it is compared with.
      return compareUsage(call, { dimension: body.filterType, ids: body.idList }, period, comparison)
    },
  },
  'POST /report/usage/body/:type': {
    access: 'USAGE_REPORT',
    body: {
      ...usageQuery,
      intervalType: z.enum(UNITS),
      timeZone: line.refine(isTimeZone).default('UTC'),
      firstDayOfWeek: z.number().int().min(0).max(6).default(0),
    },
    answer: (call) => {
      const { intervalType: unit, timeZone, firstDayOfWeek } = call.body
      // readUsage returns three values that fill the middle parameters by position, and it refuses
      // an unknown type from the path before anything is charted.
      return { data: chartUsage(call, ...readUsage(call.body, call.params.type), { unit, timeZone, firstDayOfWeek }) }
    },
  },
  'POST /report/usage/detail/:type': {
    access: 'USAGE_REPORT',
    body: { ...usageQuery, ...pageQuery },
    // The body goes along a second time because it also holds the paging fields, which readUsage
    // leaves out.
    answer: (call) => detailUsage(call, ...readUsage(call.body, call.params.type), call.body),
  },
})

function findSections(asking: Asking, matter: Matter, search: Search) {
  // Title and code are searched as one text, such as "Algebra (A1)" for title Algebra and code A1.
  const textOf = ({ title, code }: ReportedClass) => `${title} (${code})`
  const found = matching(listOpenClasses(asking, matter), search.searchString, textOf)
  return slicePage(found, search, { toWire: (one) => toSlimSection(asking.db, one) })
}

function findCourses(asking: Asking, matter: Matter, search: Search) {
  // Courses are derived from the classes open to the caller, so the search can't reveal a course
  // outside them.
  const found = matching(coursesOf(listOpenClasses(asking, matter)), search.searchString, ({ name }) => name)
  return slicePage(found, search, { sorts: { name: ({ name }) => name } })
}

function toScoring({ db, now }: Call, { startDate, endDate, performanceType }: Read<typeof scoreQuery>): Scoring {
  return { db, now, period: toPeriod(startDate, endDate), only: performanceType || undefined }
}

function readUsage({ filterType, filterIds, startDate, endDate }: Read<typeof usageQuery>, named: string) {
  // The path gives any string; finding it among the known values both checks it and narrows its
  // type.
  const type: UsageType | undefined = Object.values(USAGE_REPORT_TYPES).find((known) => known === named)
  if (!type) throw refusal(400, 'error.invalid.request')
  // Without "as const" this would be a plain array, which TypeScript won't spread into fixed
  // parameters.
  return [{ dimension: filterType, ids: filterIds }, type, toPeriod(startDate, endDate)] as const
}
