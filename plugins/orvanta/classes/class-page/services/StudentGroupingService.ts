/*
 * Reads, saves, copies and deletes the groupings of a class. `getGroupings` gives the whole
 * envelope, while the other requests give what `post` gives. Copying and deleting can each be
 * reached by two names that end in the same request.
 */
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import type { Grouping, StudentRecord } from '#tenant-server/contract/classes.ts'

/**
 * Sends the request as it stands; `duplicateGrouping` is the narrower way in, which builds it from
 * an id and a name.
 */
const cloneGrouping = (request: object) => post<Grouping>('/studentGrouping/duplicate', request)
const deleteGrouping = (studentGroupingId: string) => post('/studentGrouping/delete', { studentGroupingId })

/** The groupings of a class. One that is saved without `studentGroups` keeps its groups. */
export const StudentGroupingService = {
  // Page size and number are passed on unchanged, with no shift between counting from 1 and from
  // 0.
  getGroupings: (sectionId: string, pageSize?: number, pageNumber?: number) =>
    postForEnvelope<Grouping[]>('/studentGrouping/get', { sectionId, pageSize, pageNumber }),
  getGroupingsCount: (sectionId: string) => post<number>('/studentGrouping/findGroupingCount', { sectionId }),
  getGroupingById: (studentGroupingId: string) =>
    post<Grouping>('/studentGrouping/getGroupingById', { studentGroupingId }),
  getStudentAndGrouping: (sectionId: string) =>
    post<{ students: StudentRecord[]; groupings: Grouping[] }>('/studentGrouping/getStudentAndGrouping', { sectionId }),
  saveGrouping: (grouping: Partial<Grouping>) => post<Grouping>('/studentGrouping/saveOrUpdate', grouping),
  saveGroups: (grouping: Grouping) => post<Grouping>('/studentGroup/saveOrUpdate', grouping),
  duplicateGrouping: (id: string, name: string) => cloneGrouping({ id, name }),
  cloneGrouping,
  deleteGrouping,
  deleteGroupingById: deleteGrouping,
}

/** @public */
export const StudentGroupingApi = StudentGroupingService
