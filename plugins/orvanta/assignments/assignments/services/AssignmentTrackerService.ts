/*
 * Gathers the requests about an assignment's deliveries, each a post that takes the id of a
 * delivery, an assignment or a resource. Two entries are taken straight from
 * ClassAssignmentService. AssignmentService in turn copies both tracker reads when it is loaded,
 * so replacing them here later, as a test might, doesn't reach its callers.
 */
import { ClassAssignmentService } from '#classes/class-page/services/ClassAssignmentService.ts'
import { post } from '#foundation/rest/post.ts'
import type { AssignmentResource, TrackerDetails } from '#tenant-server/contract/assignments.ts'

/** An assignment's deliveries to classes. */
export const AssignmentTrackerService = {
  findAssignmentTracker: (id: string) => post<TrackerDetails>('/assignment/tracker/details/find', { id }),
  // Same type as the read above but another path; the scoring page uses this one for its rows.
  getAssignmentTracker: (id: string) =>
    post<TrackerDetails>('/assignment/tracker/fetchStudentDetailsForScoringById', { id }),
  // ScoringModule picks this or hideScores by name from the tick's new state.
  showScores: (id: string) => post('/assignment/tracker/scores/show', { id }),
  hideScores: (id: string) => post('/assignment/tracker/scores/hide', { id }),
  closeAssignmentTracker: (id: string) => post('/assignment/tracker/close', { id }),
  deleteAssignmentTracker: ClassAssignmentService.deleteAssignmentTracker,
  /** Of the assignment with this id, in all classes or in one. */
  getActiveAssignmentCount: (id: string, sectionId?: string) =>
    post<number>('/assignment/tracker/inprogress/find', { id, sectionId }),
  /** Copies one of the teacher's resources into the response. */
  downloadStudentResource: (id: string, categoryId: string, objectType: string, studentAssignmentTrackerId: string) =>
    post<AssignmentResource>('/assignment/student/resource/download', {
      id,
      categoryId,
      objectType,
      sourceType: 'teacher_assignment_resource',
      studentAssignmentTrackerId,
    }),
  getExportAssignmentURL: ClassAssignmentService.getExportAssignmentURL,
}
