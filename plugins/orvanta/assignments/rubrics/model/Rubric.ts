import type { Coded, Standard } from '#drive/services/DriveResource.ts'

export type RubricView = 'teacher' | 'student'

export interface RubricRating {
  id?: string
  /** In the header row, the name of the achievement level. */
  teacherText?: string
  studentText?: string
  value?: number
  sortSequence?: number
}

export interface RubricCriterion {
  id?: string
  teacherText?: string
  studentText?: string
  learningStandardItem?: Standard | null
  ratingList?: RubricRating[]
  /** Its ratings name the columns. */
  header?: boolean
  sortSequence?: number
  maxPoints?: number
}

/** What the drive keeps of a rubric. */
export interface RubricProperties {
  name?: string
  subject?: Coded | string | null
  gradeLevels?: (Coded | string)[]
  language?: Coded | string | null
  regions?: (Coded | string)[]
  learningStandardItems?: Standard[]
  tags?: string
  description?: string
  /** Rows may have different numbers of columns. */
  advanced?: boolean
}

/** A rubric as it is stored and sent: the header criterion first, then the rows. */
export interface Rubric extends RubricProperties {
  id?: string
  lastUpdatedOn?: number
  criteriaList?: RubricCriterion[]
  maxPoints?: number
  editAccess?: boolean
  usedInGradedAssignment?: boolean
  deleteGradedRubrics?: boolean
  /** The folder of a rubric that isn't stored yet. */
  parentId?: string
}

export interface Keyed {
  id?: string
  tmpId?: number
}

export interface HeaderColumn extends Keyed {
  rating: string
  points: number
}

export type ViewTexts = Keyed & Record<RubricView, string>

export interface PerformanceCell extends ViewTexts {
  points: number
}

export interface RubricRow {
  criteria: ViewTexts & { standards?: Standard | null }
  performance: PerformanceCell[]
}

/** A rubric as a grid, the form in which it is edited and printed. */
export interface GroomedRubric extends Rubric {
  header: HeaderColumn[]
  table: RubricRow[]
}

export interface CriteriaGrade {
  criteriaComments: string
  rubricCriteria: RubricCriterion
  rubricCriteriaRatingSelected: { id: string }
}

export interface RubricGrading {
  studentAssignmentTracker?: object
  criteriaGradeDTOs: CriteriaGrade[]
  rubricComments?: string
}

/** The same before and after it gets its id. */
export const keyOf = ({ id, tmpId }: Keyed) => tmpId ?? id

export const emptyGrading = (): RubricGrading => ({ criteriaGradeDTOs: [], studentAssignmentTracker: {} })
