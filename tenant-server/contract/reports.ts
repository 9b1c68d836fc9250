export const LONGEST_REPORT_NAME = 100
export const MOST_INTERVALS = 100

export const REPORT_REFUSALS = { tooManyIntervals: 'error.report.too.many.intervals' } as const

export type ReportKey = 'PERFORMANCE' | 'ITEM_ANALYSIS' | 'PLATFORM_USAGE'
export type Dimension = 'SCHOOL' | 'TEACHER' | 'COURSE' | 'CLASS'
export type UsageType = 'SESSION' | 'LESSON' | 'ASSESSMENT' | 'POLL' | 'ASSIGNMENT'
export type Unit = 'HOUR' | 'DAY' | 'WEEK' | 'MONTH'

export interface Named {
  id: string
  name: string
}

export interface SlimSection {
  id: string
  title: string
  /** With the code, which tells classes of one title apart. */
  displayName: string
  code: string
  staff: { firstName: string; lastName: string }[]
}

/** A column of the scores: an assessment or an assignment. */
export interface GradedItem extends Named {
  date: number
  /** Where it was done at several times. */
  lastDate?: number
}

export interface Graded extends Named {
  /** Percent, unrounded. */
  score: number
  /** It leaves out answers that still wait for their points. */
  isPartial?: boolean
}

export interface StudentReport {
  id: string
  firstName: string
  lastName: string
  namesakeLogin?: string | null
  averageScore: number | null
  /** An item without a score has no entry. */
  graded: Graded[]
}

export interface SectionReport {
  id: string
  title: string
  averageScore: number | null
  gradedAverages: Graded[]
  studentReports: StudentReport[]
}

interface Columns {
  metadata: GradedItem[]
  /** The grade of the class or the course, by which a set of bands is chosen. */
  gradeLevelId: string | null
}

export interface ClassPerformance extends Columns {
  students: StudentReport[]
}

export interface CoursePerformance extends Columns {
  sections: SectionReport[]
}

export interface DeliveredAssessment {
  assessmentToken: string
  assessmentName: string
  deliveredDate: number
}

export interface ItemSummary {
  id: string
  /** From 0. */
  sortSeq: number
  type: string
  /** The question's words, if it has any. */
  text: string
  hasCorrectAnswer: boolean
}

export interface AnswerCount {
  /** Rich text; empty for those who gave none. */
  answer: string
  rawNumber: number
  percentage: number
  correct: boolean
}

export interface ItemDetails {
  id: string
  instructions: string
  difficulty: number | null
  discriminationValue: number | null
  answers: AnswerCount[]
}

export interface Comparison {
  count: number
  comparisonCount: number
  /** Percent. */
  delta: number
}

export type UsageHeader = Record<'sessions' | 'lessons' | 'assessments' | 'polls' | 'assignments', Comparison>

export interface UsageSeries {
  id: string
  /** `x` is the interval's start in seconds since 1970; for a week, a comma and its last second follow. */
  values: { x: string; y: number }[]
}

export type DetailType = 'schools' | 'courses' | 'classes' | 'teachers'

export interface UsageDetailRow extends Named {
  count: number
}

export interface UsageDetails extends Record<DetailType, UsageDetailRow[]> {
  /** The rows of each list on all its pages. */
  totals: Record<DetailType, number>
}

/** A saved report is written with the ids of what it covers, and listed with their names too. */
export interface Criteria<Entity> {
  startDate: number
  endDate: number
  compareStartDate?: number
  compareEndDate?: number
  teacher?: Entity | null
  section?: Entity | null
  course?: Entity | null
  /** An empty list stands for all. */
  teachers?: Entity[]
  sections?: Entity[]
  courses?: Entity[]
}

export const CRITERIA_KEYS = {
  PERFORMANCE: 'performanceReportCriteria',
  ITEM_ANALYSIS: 'itemAnalysisReportCriteria',
  PLATFORM_USAGE: 'platformUsageReportCriteria',
} as const satisfies Record<ReportKey, string>

export type WithCriteria<Entity> = Partial<Record<(typeof CRITERIA_KEYS)[ReportKey], Criteria<Entity>>>

export interface SavedReport extends Named, WithCriteria<Named> {
  reportType: ReportKey
  createdOn: number
  lastUpdatedOn: number
}
