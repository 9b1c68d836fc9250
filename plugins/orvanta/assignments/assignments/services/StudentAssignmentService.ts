import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { AssignmentResource, StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'

/** A student's work on their own response. */
export const StudentAssignmentService = {
  /** The student has begun from now on. */
  openResponse: (id: string) => post<StudentAssignment>('/assignment/openResponse', { id }),
  readResponse: (studentAssignmentId: string) =>
    post<StudentAssignment>('/assignment/student/fullyLoaded', { studentAssignmentId }),
  /** The school joins it with what it has got since `loaded`. Gives the whole, if that is another text. */
  saveResponse: (data: { id: string; response: string; loaded: string }, key: string) =>
    RestClient.post<string | null>({
      ...{ url: '/assignment/saveResponse', data, care: 'repeated' },
      headers: { [REQUEST_HEADERS.key]: key },
    }),
  /** Copies the drive item into the response's folder. */
  addResource: (copy: { id: string; folderId: string }) =>
    post<AssignmentResource>('/assignment/addResponseResource', copy),
  addLesson: (name: string, folderId: string) =>
    post<AssignmentResource>('/assignment/addResponseLesson', { name, folderId }),
}
