/*
 * Enrols a student and reads the student's own classes, assignments and their counts. Both
 * assignment lists accept a query object or the older row of values, which `toBody` brings into
 * one shape before the request.
 */
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import type { OwnAssignment, SectionRecord } from '#tenant-server/contract/classes.ts'

interface AssignmentQuery {
  status?: string
  pageNumber?: number
  pageSize?: number
  sectionId?: string
}

/** Older lists pass six values, of which two mean nothing here. */
type Asked =
  | [query: AssignmentQuery]
  | [_: unknown, pageSize: number, pageNumber: number, __: unknown, status?: string, sectionId?: string]

/** A student's own classes and assignments. */
export const StudentService = {
  enroll: (classCode: string) => post<SectionRecord>('/student/section/enroll', { classCode }),
  listClasses: () => postForEnvelope<SectionRecord[]>('/student/findMySections', {}),
  getEntityList: (...asked: Asked) => postForEnvelope<OwnAssignment[]>('/assignment/student/find', toBody(asked)),
  getTabCount: (status?: string, sectionId?: string) =>
    post<number>('/assignment/student/count', { status, sectionId }),
  getStudentAssignmentsBySection: (...asked: Asked) =>
    postForEnvelope<OwnAssignment[]>('/assignment/student/section/find', toBody(asked)),
  getStudentAssignmentsCountBySection: (status?: string, sectionId?: string) =>
    post<number>('/assignment/student/section/count', { status, sectionId }),
}

/**
 * The number of arguments tells the two forms apart. The older call `(x, 20, 0, y, 'OPENED',
 * 's1')` becomes status `OPENED`, page number 0, page size 20 and section `s1`; `x` and `y` are
 * dropped.
 */
function toBody(asked: Asked): AssignmentQuery {
  if (asked.length !== 1) return { status: asked[4], pageNumber: asked[2], pageSize: asked[1], sectionId: asked[5] }
  const { status, pageNumber, pageSize, sectionId } = asked[0]
  // Picks the four fields by name, so that anything else on the caller's object isn't sent.
  return { status, pageNumber, pageSize, sectionId }
}
