/*
 * Serves the requests about parents: inviting them by class or by student, withdrawing an
 * invitation, showing and unlinking a student's family, and the public page behind an invitation.
 * The signed-in routes pass the class or student id of the request through requireTaught or
 * requireStudent before they read or change anything. The public pair has no such step and hands
 * the key from the query to invitationPage.
 */
import { z } from 'zod'
import { MOST_INVITATIONS } from '../../../contract/classes.ts'
import { cleanName } from '../../http/cleanName.ts'
import { id, line } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { findClasses } from '../classes/records.ts'
import { attendsClass, denied, requireStudent, requireTaught } from '../classes/rights.ts'
import { invitationPage } from './invitationPage.ts'
import { inviteBySection, inviteByStudent } from './invite.ts'
import { dropInvitation, findFamily } from './records.ts'

const email = z.string().max(254)
/**
 * This caps a single list. The by-student route takes one list per student and therefore adds up
 * the lengths as well: two students with MOST_INVITATIONS addresses each pass here and are refused
 * there.
 */
const emails = z.array(email).max(MOST_INVITATIONS)

/** The parents of a teacher's students, and how they are invited. */
export const parents = resource({
  'POST /parent/inviteBySection': {
    access: 'CLASS_MANAGE',
    body: { sectionId: id, emails },
    answer: (call) => inviteBySection(call, requireTaught(call, call.body.sectionId), call.body.emails),
  },
  'POST /parent/inviteByStudent': {
    access: 'CLASS_MANAGE',
    body: {
      sectionId: id,
      parentStudentInviteDTOList: z
        .array(z.object({ studentId: id, emails }))
        .refine((list) => list.flatMap((entry) => entry.emails).length <= MOST_INVITATIONS),
    },
    answer: (call) =>
      inviteByStudent(call, requireTaught(call, call.body.sectionId), call.body.parentStudentInviteDTOList),
  },
  'POST /parent/uninviteByEmail': {
    access: 'CLASS_MANAGE',
    body: { email, studentGlobalId: id },
    answer: (call) => {
      requireStudent(call, call.body.studentGlobalId)
      // Goes by student and address without the class, so the address loses its invitation
      // whichever class it came from. If there is none, nothing is deleted and the answer is the
      // same.
      dropInvitation(call.db, call.body.studentGlobalId, call.body.email)
    },
  },
  'GET /student/:studentId/family': {
    access: 'staff',
    answer: (call) => {
      requireStudent(call, call.params.studentId)
      return findFamily(call.db, call.params.studentId)
    },
  },
  'POST /student/:studentId/unlink/:parentId': {
    access: 'CLASS_MANAGE',
    answer: (call) => {
      const { studentId, parentId } = call.params
      requireStudent(call, studentId)
      // requireStudent has vouched for the student only. Without student_id in the condition, the
      // id of another child's parent would be enough to delete that parent. No deleted row means a
      // refusal.
      if (!call.db.run('DELETE FROM parent WHERE id = ? AND student_id = ?', parentId, studentId)) throw denied()
    },
  },
  /** The caller's classes that a student's parents can follow. */
  'GET /student/:studentId/list': {
    access: 'staff',
    answer: (call) => {
      const { db, user, params } = call
      requireStudent(call, params.studentId)
      return findClasses(db, user.id).filter((section) => attendsClass(db, params.studentId, section.id))
    },
  },

  'GET /parent/invitation': {
    access: 'public',
    query: { key: line.default('') },
    answer: (call) => invitationPage(call, call.query.key),
  },
  /** The body is that of the page's form. */
  'POST /parent/invitation': {
    access: 'public',
    query: { key: line.default('') },
    answer: (call) => {
      // The page posts an ordinary form, so the raw text is parsed here. A form without the field
      // counts as an empty name.
      const typed = new URLSearchParams(call.text).get('name') ?? ''
      return invitationPage(call, call.query.key, cleanName(typed).trim())
    },
  },
})
