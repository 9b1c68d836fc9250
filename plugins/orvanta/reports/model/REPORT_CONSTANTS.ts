/*
 * Gathers the fixed names of the reports: which kinds can be run, the permission and filter fields
 * of each, and the date ranges, units and types they work with. The types at the end and in
 * `FilterField` are mostly derived from these values, so a changed constant shows up wherever the
 * types are used.
 */
import { ACTIVITY_TYPE } from '#assessment/model/QUESTION_ACTIVITY_TYPES.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { type PermissionCode, REPORT_PERMISSIONS } from '#foundation/constants/PERMISSION_CODES.ts'

const FIELD_NAMES = {
  SCHOOLS: 'schools',
  GRADES: 'grades',
  TEACHERS: 'teachers',
  TEACHER: 'teacher',
  CLASS_CODE: 'classCode',
} as const

export interface FilterField {
  name: (typeof FIELD_NAMES)[keyof typeof FIELD_NAMES] | 'dateRange'
  /**
   * Absent for the date range, the one field here that isn't tied to a permission.
   */
  permission?: PermissionCode
}

const dateRange: FilterField = { name: 'dateRange' }
const schools: FilterField = { name: FIELD_NAMES.SCHOOLS, permission: REPORT_PERMISSIONS.REPORT_FILTER_SCHOOL }
const teacher: FilterField = { name: FIELD_NAMES.TEACHER, permission: REPORT_PERMISSIONS.REPORT_FILTER_TEACHER }
const teachers: FilterField = { name: FIELD_NAMES.TEACHERS, permission: REPORT_PERMISSIONS.REPORT_FILTER_TEACHERS }
const classCode: FilterField = { name: FIELD_NAMES.CLASS_CODE, permission: REPORT_PERMISSIONS.REPORT_FILTER_CLASS }

/**
 * `getDateRanges` keeps this order. A name added here also needs a preset in dateRanges.ts, whose
 * record is typed by these names.
 */
const DATE_RANGES = [
  'TODAY',
  'YESTERDAY',
  'LAST_WEEK',
  'LAST_MONTH',
  'LAST_7_DAYS',
  'LAST_30_DAYS',
  'CUSTOM_DATE_RANGE',
] as const

/**
 * `REPORT_NAMES` lists one more than `REPORTS`: mastery has no entry there and is thus no
 * `ReportKind`. "All" has two spellings, `*` as a performance type and `all` as the id of a filter
 * entry.
 */
export const REPORT_CONSTANTS = {
  REPORTS: {
    performance: { PERMISSIONS: REPORT_PERMISSIONS.PERFORMANCE_BAND_REPORT, fields: [dateRange, teacher, classCode] },
    itemAnalysis: { PERMISSIONS: REPORT_PERMISSIONS.ITEM_ANALYSIS_REPORT, fields: [dateRange, teacher, classCode] },
    platformUsage: { PERMISSIONS: REPORT_PERMISSIONS.USAGE_REPORT, fields: [dateRange, schools, teachers, classCode] },
  },
  REPORT_NAMES: {
    PERFORMANCE: 'performance',
    ITEM_ANALYSIS: 'itemAnalysis',
    PLATFORM_USAGE: 'platformUsage',
    MASTERY: 'masteryReport',
  },
  FIELD_NAMES,
  DATE_RANGE_NAMES: namesOf(...DATE_RANGES),
  DATE_RANGES,
  UNITS: namesOf('HOUR', 'DAY', 'WEEK', 'MONTH'),
  USAGE_REPORT_TYPES: {
    SESSIONS: 'SESSION',
    LESSONS: 'LESSON',
    ASSESSMENTS: 'ASSESSMENT',
    POLLS: 'POLL',
    ASSIGNMENTS: 'ASSIGNMENT',
  },
  NO_CORRECT_ANSWER: [ACTIVITY_TYPE.CREATIVE, ACTIVITY_TYPE.LIKERT, ACTIVITY_TYPE.LONG_TEXT, ACTIVITY_TYPE.WORD_SEED],
  PERFORMANCE_TYPES: { ASSESSMENT: 'ASSESSMENT', ASSIGNMENT: 'ASSIGNMENT', ALL: '*' },
  PERFORMANCE_FILTER_TYPES: { CLASS: 'class', COURSE: 'course' },
  DEFAULT_PERFORMANCE_TYPE: '*',
  COMPARE_USAGE_BY: namesOf('SCHOOL', 'TEACHER', 'COURSE', 'CLASS'),
  FILTER_ALL: 'all',
  AGGREGATE_DATA: 'AGGREGATE_DATA',
  MAX_ACCEPTABLE_DELAY: 10,
} as const

/** The kinds that can be run. */
export type ReportKind = keyof typeof REPORT_CONSTANTS.REPORTS
export type DateRangeName = (typeof DATE_RANGES)[number]
/**
 * Written out by hand, so it has to be kept in step with `PERFORMANCE_TYPES`.
 */
export type PerformanceType = 'ASSESSMENT' | 'ASSIGNMENT' | '*'
