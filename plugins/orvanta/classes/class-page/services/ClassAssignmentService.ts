import type { Rubric, RubricGrading } from '#assignments/rubrics/model/Rubric.ts'
import { post } from '#drive/services/driveRequest.ts'
import { Environment } from '#foundation/rest/Environment.ts'

export interface AssignmentResource {
  objectId: string
  name: string
  type?: string
  objectType?: string
}

/** What the class page reads of an assignment's delivery. */
export interface TrackerRecord {
  assignmentId?: string
  title?: string
  dueDate?: number
  instructions?: string
  resources?: AssignmentResource[]
  /** The most points; none for a delivery that isn't scored. */
  score?: number
  showScores?: boolean
}

/** The work of a student, or of a group. */
export interface ResponseRecord {
  id: string
  name: string
  status: string
  totalScore?: number | null
  notes?: string
  rubric?: Rubric
  rubricTracker?: RubricGrading
}

/** The assignments that were delivered to a class. */
export const ClassAssignmentService = {
  getStudentAssignmentDetail: (studentAssignmentId: string) =>
    post<ResponseRecord & { assignmentTracker: TrackerRecord }>('/assignment/student/fullyLoaded', {
      studentAssignmentId,
    }),
  getStudentAssignmentIdByAssignmentTrackerId: (id: string) =>
    post<string>('/assignment/student/findStudentAssignmentIdByAssignmentTrackerId', { id }),
  getExportAssignmentURL: (id: string) =>
    Environment.normalizeUrl(`/assignment/tracker/result/export?assignmentTrackerId=${id}`),
  deleteAssignmentTracker: (id: string) => post('/assignment/tracker/delete', { id }),
  getAssignmentGrades: (id: string) =>
    post<TrackerRecord & { description?: string; responses?: ResponseRecord[] }>(
      '/assignment/tracker/fetchStudentDetailsForScoringById',
      { id },
    ),
  getAssignment: (id: string) =>
    post<{ description?: string; instructions?: string }>('/assignment/fullyLoaded', { id }),
}
