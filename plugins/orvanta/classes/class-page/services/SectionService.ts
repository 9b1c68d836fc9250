import { post } from '#foundation/rest/post.ts'
import type { ListedName, SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'

export interface PasswordChange {
  studentId: string
  newPassword: string
  repeatNewPassword: string
}

/** A teacher's changes to a class list. */
export const SectionService = {
  findFullyLoadedSectionById: (sectionId: string) =>
    post<SectionRecord>('/section/findFullyLoadedSectionById', { sectionId }),
  /** Names that the teacher has listed before are refused until each says whom it means. */
  enrollStudents: (sectionId: string, students: ListedName[]) =>
    post<StudentRecord[]>('/section/enrollStudents', { sectionId, students }),
  /** A name that isn't given stays: somebody else may have changed it. */
  updateStudentName: (id: string, firstName?: string, lastName?: string, username?: string) =>
    post('/classroom/updateStudentName', { id, firstName, lastName, username: username || undefined }),
  checkStudentPassword: (studentId: string) => post('/staff/student/password/check', { studentId }),
  resetStudentPassword: (change: PasswordChange) => post('/staff/student/password/change', change),
  removeStudent: (sectionId: string, studentId: string) =>
    post('/section/removeStudentEnrollment', { studentId, sectionId }),
}
