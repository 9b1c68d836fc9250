import type { Rubric, RubricGrading } from '#assignments/rubrics/model/Rubric.ts'
import type { StudentRecord } from './classes.ts'

export const ASSIGNMENT_REFUSALS = {
  closed: 'assignment.refusals.closed',
  notOpen: 'assignment.refusals.notOpen',
  hasLeft: 'assignment.refusals.hasLeft',
  notTurnedIn: 'assignment.refusals.notTurnedIn',
  listedClass: 'assignment.refusals.listedClass',
  dates: 'assignment.refusals.dates',
  students: 'assignment.refusals.students',
  twoGroups: 'assignment.refusals.twoGroups',
  hasBegun: 'assignment.refusals.hasBegun',
  maximum: 'assignment.refusals.maximum',
  belowGivenScore: 'assignment.refusals.belowGivenScore',
  hasScores: 'assignment.refusals.hasScores',
  score: 'assignment.refusals.score',
  resourceType: 'assignment.refusals.resourceType',
  rubricChanged: 'assignment.refusals.rubricChanged',
  rubricLocked: 'assignment.refusals.rubricLocked',
} as const

export const HIGHEST_MAXIMUM = 100_000
export const LONGEST_NOTES = 20_000

export type ResponseStatus = 'CREATED' | 'OPENED' | 'COMPLETED' | 'REVIEWED'

/** An item of an assignment or of a response; `id` is its drive entry, as is `categoryObjectId`. */
export interface AssignmentResource {
  id: string
  categoryObjectId: string
  objectId: string
  objectType: string
  name: string
  /** An assessment, or a lesson with question sets. */
  hasQuestions?: boolean
  /** Of a teacher's resource in a student's response. */
  canCopy?: boolean
}

/** The drive item. */
export interface Assignment {
  id?: string
  name?: string
  objectType?: string
  categoryObjectId?: string
  editAccess?: boolean
  instructions?: string
  rubric?: AttachedRubric | null
  resources?: AssignmentResource[]
  drivePath?: { id: string; name: string; objectType: string }[]
  sharedCategoryId?: string
}

export interface AttachedRubric extends AssignmentResource {
  maxPoints: number
  lastModifiedOn: number
  protectedObject: boolean
}

/** Open homework whose ratings would go with its rubric. */
export interface RatedWork {
  id: string
  title: string
  className: string
  dueDate: number
}

/** One student's place in an assessment of the assignment, or in a question set of one of its lessons. */
export interface AssessmentTrackerInfo {
  assessmentId: string
  assessmentSectionId?: string
  assessmentTrackerId: string
  studentAssessmentTrackerId: string
  status: 'CREATED' | 'STARTED' | 'ENDED'
  name: string
}

export interface DeliveredGroup {
  /** None for the one group of the whole class, or of hand-picked students. */
  groupId?: string
  name?: string
  studentList: (Pick<StudentRecord, 'id'> & Partial<StudentRecord>)[]
  status?: ResponseStatus
}

/** One delivery of an assignment to a class, as everybody reads it whom it concerns. */
export interface AssignmentTracker {
  id: string
  assignmentTrackerId: string
  assignmentId: string
  sectionId: string
  title: string
  assignmentTitle: string
  description: string
  instructions: string
  status: 'OPEN' | 'CLOSED'
  startDate: number
  dueDate: number
  scored: boolean
  /** The maximum of a scored delivery. */
  score?: number
  showScores: boolean
  groupAssignment: boolean
  deliverToFutureEnrolled: boolean
  rubricId?: string
  rubricMaxScore?: number
  resources: AssignmentResource[]
  /** In a student's response. */
  assessmentTrackersInfo?: AssessmentTrackerInfo[]
}

/** The same for the class's teachers. */
export interface TrackerDetails extends AssignmentTracker {
  lastUpdatedOn?: number
  sectionName: string
  /** The assignment's drive entry, while the reader may open it. */
  categoryObjectId?: string
  studentList?: StudentRecord[]
  studentGroups?: DeliveredGroup[]
  /** Students by last name, or groups. */
  responses: ResponseRow[]
  /** How many works closing it would turn in. */
  begunCount: number
}

export interface ResponseRow {
  id: string
  name: string
  status: ResponseStatus
  late: boolean
  totalScore: number | null
  /** Turned in, and without a score that counts. */
  isToScore: boolean
  /** Of a group. */
  members?: ResponseRow[]
}

export interface GivenScore {
  /** The score that counts. */
  totalScore?: number | null
  rubricScore?: number | null
  scoreOverride?: boolean
}

/** The work of a student or a group. A student gets scores, notes and grading only once they are shown, but the notes also with work that is given back. */
export interface StudentAssignment extends GivenScore {
  id: string
  name: string
  status: ResponseStatus
  late: boolean
  /** For its student, who has it again. */
  isGivenBack?: boolean
  submitTime?: number
  /** A name, if it was somebody else than the reader. */
  submittedBy?: string
  textResponse: string
  resources: AssignmentResource[]
  notes?: string
  overrideReason?: string
  /** For its teachers: what counted before the work was given back, until they score it again. */
  earlierScore?: number
  /** When it was scored last, for its teachers. */
  lastUpdatedOn?: number
  /** As in its row, for its teachers. */
  isToScore?: boolean
  rubric?: Rubric
  rubricTracker?: RubricGrading
  groupAssignment: boolean
  /** For a member of a group. */
  groupAssignmentDTO?: GivenScore & { id: string; name: string; lesson?: { id: string } }
  /** On a group's own record. */
  lessonCategoryObjectId?: { id: string }
  studentAssignmentFolderDTO?: { categoryObjectId: string }
  assignmentTracker: AssignmentTracker
}

/** The student's response that a lesson is part of. */
export interface WorkOfLesson extends Pick<StudentAssignment, 'id' | 'status' | 'submittedBy'> {
  isOpen: boolean
}

export interface AssignmentDelivery {
  /** The tracker that is changed. */
  id: string | null
  /** A second request with the same one makes no second tracker. */
  draftId?: string
  lastUpdatedOn?: number
  assignmentId: string
  sectionId: string
  scored: boolean
  score: number | ''
  deliverToFutureEnrolled: boolean
  groupAssignment: boolean
  studentGroups?: DeliveredGroup[]
  studentList?: Pick<StudentRecord, 'id'>[]
}

export interface ScoreUpdate {
  /** That of the response as it was loaded. */
  lastUpdatedOn?: number
  /** Only if they were changed: a colleague may have written others. */
  notes?: string
  /** This and the override go along only when the work is scored. */
  totalScore?: number | ''
  retakeLBAs: string[]
  scoreOverride?: boolean
  overrideReason?: string
  /** It is the score from before the work was given back, which counts again. */
  keepsScore?: boolean
  rubricGradeDTO?: RubricGrading
  groupAssignmentId?: string
  studentAssignmentId?: string
}

/** How one student has done in an assessment. */
export interface AssessmentResult {
  studentId: string
  assessmentId: string
  assessmentToken: string
  assessmentName: string
  /** The student can still go on with it. */
  isUnderWay: boolean
  deliveredDate?: number
  correctResponsesCount: number
  correctWithRetries?: number
  toBeManuallyScored?: number
  partlyCorrectResponsesCount: number
  inCorrectResponsesCount: number
  skippedResponsesCount: number
  totalQuestions?: number
}
