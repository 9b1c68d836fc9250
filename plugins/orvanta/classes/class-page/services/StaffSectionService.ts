/*
 * Lists the classes of the signed-in user and changes which classes a teacher has. Only the
 * listing is guarded here by CLASS_MANAGE: without that permission the service gives an empty list
 * and the client rejects, both without a request.
 */
import { post } from '#foundation/rest/post.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import type { SectionRecord } from '#tenant-server/contract/classes.ts'

/**
 * A function, so that the permission is read anew at each call and not once at import.
 */
const mayManage = () => UserSessionService.hasPermission('CLASS_MANAGE')

/** The signed-in teacher's classes. */
export const StaffSectionService = {
  getLoggedInUserSections: async (rosterTypes: string[] = []): Promise<SectionRecord[]> =>
    mayManage() ? post('/staff/getLoggedInUserSections', { rosterTypes }) : [],
  getAllSubjects: ReferenceDataService.getAllSubjects,
  addSections: (personId: string, sectionList: { id: string }[]) =>
    post('/staff/addSections', { personId, sectionList }),
  removeTeacher: (classId: string, personId: string) => post('/class/removeTeacher', { classId, personId }),
}

/** For callers who tell a user without the right from one without classes. @public */
export const StaffSectionClient = {
  // Rejects without a reason, so a handler receives undefined.
  getLoggedInUserSections: () => (mayManage() ? StaffSectionService.getLoggedInUserSections() : Promise.reject()),
}
