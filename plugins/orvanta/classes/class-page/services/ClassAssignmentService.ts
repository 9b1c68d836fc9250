/*
 * Gathers the requests about assignments delivered to a class. The methods post an id and hand
 * back the promise of `post`, except for the export, which only builds an address and sends
 * nothing itself.
 */
import { Environment } from '#foundation/rest/Environment.ts'
import { post } from '#foundation/rest/post.ts'
import { ownTimeZone } from '#foundation/utils/ownTimeZone.ts'
import type { Assignment, StudentAssignment, TrackerDetails } from '#tenant-server/contract/assignments.ts'

/** The assignments that were delivered to a class. */
export const ClassAssignmentService = {
  getStudentAssignmentDetail: (studentAssignmentId: string) =>
    post<StudentAssignment>('/assignment/student/fullyLoaded', { studentAssignmentId }),
  getStudentAssignmentIdByAssignmentTrackerId: (id: string) =>
    post<string>('/assignment/student/findStudentAssignmentIdByAssignmentTrackerId', { id }),
  getExportAssignmentURL: (id: string) => {
    // `URLSearchParams` escapes both values: a time zone such as `Europe/Berlin` becomes
    // `Europe%2FBerlin`, and its slash can't be taken for part of the path.
    const query = new URLSearchParams({ assignmentTrackerId: id, timeZone: ownTimeZone() })
    return Environment.normalizeUrl(`/assignment/tracker/result/export?${query}`)
  },
  deleteAssignmentTracker: (id: string) => post('/assignment/tracker/delete', { id }),
  getAssignmentGrades: (id: string) =>
    post<TrackerDetails>('/assignment/tracker/fetchStudentDetailsForScoringById', { id }),
  getAssignment: (id: string) => post<Assignment>('/assignment/fullyLoaded', { id }),
}
