import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { AssignmentResource, StudentAssignment } from '#tenant-server/contract/assignments.ts'

/** A student's work on their own response. */
export const StudentAssignmentService = {
  /** The student has begun from now on. */
  openResponse: (id: string) => post<StudentAssignment>('/assignment/openResponse', { id }),
  readResponse: (studentAssignmentId: string) =>
    post<StudentAssignment>('/assignment/student/fullyLoaded', { studentAssignmentId }),
  /** The school joins it with what it has got since `loaded`, and answers with the whole. */
  saveResponse: (id: string, response: string, loaded: string) =>
    RestClient.post<string>({ url: '/assignment/saveResponse', data: { id, response, loaded }, care: 'repeated' }),
  /** Copies the drive item into the response's folder. */
  addResource: (copy: { id: string; folderId: string }) =>
    post<AssignmentResource>('/assignment/addResponseResource', copy),
  addLesson: (name: string, folderId: string) =>
    post<AssignmentResource>('/assignment/addResponseLesson', { name, folderId }),
}
