import type {
  AssessmentCounts,
  AssignmentCounts,
  DeliveredAssessment,
  DeliveredAssignment,
  OwnAssignment,
} from '../../../contract/classes.ts'
import { countResponses, listClassDeliveries } from '../assessmentEngine/classCounts.ts'
import { countTrackerResponses, listClassTrackers, listOwnResponses } from '../assignments/classLists.ts'
import type { Asking } from './rights.ts'

type Reading = Asking & { now: number }

/** Lists must be cheap: only the rows that are shown are counted. The routes have asked for the rights. */
export interface WorkSources {
  assessments?: {
    list(call: Reading, classIds: readonly string[]): DeliveredAssessment[]
    /** Of the whole class, or of one student. */
    count(call: Reading, assessmentToken: string, studentId?: string): Promise<AssessmentCounts>
  }
  assignments?: {
    list(call: Reading, classIds: readonly string[]): DeliveredAssignment[]
    count(call: Reading, trackerId: string): AssignmentCounts
    listOwn(call: Reading, studentId: string, classIds: readonly string[]): OwnAssignment[]
  }
}

/** The resources that keep what is delivered to classes. */
export const workSources: WorkSources = {
  assessments: { list: listClassDeliveries, count: countResponses },
  assignments: { list: listClassTrackers, count: countTrackerResponses, listOwn: listOwnResponses },
}
