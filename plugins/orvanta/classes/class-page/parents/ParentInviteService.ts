/*
 * Gathers the server calls about a student's parents. Both invitation calls answer with a result
 * that lists refusals, so a caller has to look at its errors even when the promise is fulfilled. A
 * registered parent is unlinked by id, whereas a pending one is withdrawn by address.
 */
import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { Family, InvitationResult, SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'

/**
 * The addresses for one student. One request carries a list of these, so several students can be
 * served at once.
 */
export interface StudentInvitation {
  studentId: string
  emails: string[]
}

export const ParentInviteService = {
  getClassRoster: (sectionId: string) => RestClient.get<StudentRecord[]>({ url: `/section/${sectionId}/students` }),
  sendInviteBySection: (sectionId: string, emails: string[]) =>
    post<InvitationResult>('/parent/inviteBySection', { sectionId, emails }),
  sendInviteByStudent: (invitation: { sectionId: string; parentStudentInviteDTOList: StudentInvitation[] }) =>
    post<InvitationResult>('/parent/inviteByStudent', invitation),
  getStudentFamily: (studentId: string) => RestClient.get<Family>({ url: `/student/${studentId}/family` }),
  unlinkParent: (studentId: string, parentId: string) =>
    RestClient.post({ url: `/student/${studentId}/unlink/${parentId}` }),
  uninviteParent: (email: string, studentGlobalId: string) =>
    post('/parent/uninviteByEmail', { email, studentGlobalId }),
  getChannelList: (studentId = '') => RestClient.get<SectionRecord[]>({ url: `/student/${studentId}/list` }),
}
