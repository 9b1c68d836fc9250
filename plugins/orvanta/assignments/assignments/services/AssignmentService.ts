import { post } from '#foundation/rest/post.ts'
import type { NewLesson } from '#lesson/model/Lesson.ts'
import type {
  AssessmentResult,
  Assignment,
  AssignmentResource,
  AttachedRubric,
  ScoreUpdate,
  StudentAssignment,
} from '#tenant-server/contract/assignments.ts'
import type { Rubric } from '../../rubrics/model/Rubric.ts'
import { AssignmentTrackerService } from './AssignmentTrackerService.ts'

// The school knows by the id whether a response is a student's or a group's.
const getResponse = (id: string) => post<StudentAssignment>('/assignment/getResponse', { id })
const turnIn = (id: string) => post('/assignment/turnIn', { id })
const reDeliver = (id: string, assessmentTokens: string[] = []) =>
  post('/assignment/reDeliver', { id, assessmentTokens })
const updateScore = (update: ScoreUpdate) => post<StudentAssignment>('/assignment/updateScoreAndNotes', update)

/** Building assignments, and reading and scoring their responses. */
export const AssignmentService = {
  createAssignment: (record: object, parentId?: string) =>
    post<Assignment>('/assignment/create', { ...record, parentId }),
  getFullyLoadedAssignment: (id: string) => post<Assignment>('/assignment/fullyLoaded', { id }),
  /** The school joins them with what it has got since `loaded`. */
  saveInstructions: (id: string, instructions: string, loaded: string) =>
    post('/assignment/saveInstructions', { id, instructions, loaded }),
  /** An empty rubric id detaches the rubric. */
  saveRubric: (id: string, rubricId: string) => post<AttachedRubric | null>('/assignment/saveRubric', { id, rubricId }),
  getRubric: (id: string) => post<Rubric>('/rubric/find', { id }),
  addResource: (id: string, assignmentId: string) =>
    post<AssignmentResource>('/assignment/addResource', { id, assignmentId }),
  /** These two serve an assignment and a response's folder alike. */
  removeResource: (id: string) => post('/assignment/removeResource', { id }),
  orderResources: (idList: string[]) => post('/assignment/orderResources', { idList }),
  viewTeacherLesson: (lessonId: string, studentAssignmentId: string) =>
    post<{ lesson: NewLesson }>('/assignment/viewTeacherLesson', { lessonId, studentAssignmentId }),

  getAssignmentTracker: AssignmentTrackerService.getAssignmentTracker,
  getTrackerDetails: AssignmentTrackerService.findAssignmentTracker,
  getStudentResponse: getResponse,
  getGroupResponse: getResponse,
  getAssessmentsForScoring: (id: string) => post<AssessmentResult[]>('/assignment/getAssessmentsForScoring', { id }),
  turnInStudentAssignment: turnIn,
  turnInGroupAssignment: turnIn,
  reDeliverStudentAssignment: reDeliver,
  reDeliverGroupAssignment: reDeliver,
  updateScoreAndNotes: updateScore,
  updateGroupScoreAndNotes: updateScore,
}
