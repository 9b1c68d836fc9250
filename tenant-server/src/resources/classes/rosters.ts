/*
 * Serves what the teachers of a class do with its students: reading the list, adding, removing and
 * renaming students, and giving them new passwords. Each answer first asks for the caller's right
 * to the class or student through the require functions, which throw a refusal, and only then
 * writes. Changes of the list or of a name end in tellRoster, so that open pages fetch the list
 * again. A new password ends in cutOff instead.
 */
import { z } from 'zod'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { CLASS_REFUSALS, LONGEST_NAME, MOST_NEW_STUDENTS } from '../../../contract/classes.ts'
import { setPassword } from '../../auth/setPassword.ts'
import { findUser, isLoginOfAnother, setLogin } from '../../auth/users.ts'
import { id, line, name } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { cutOff } from '../users/shutOut.ts'
import { findMeantStudents } from './findMeantStudents.ts'
import { findStudents, toDetails } from './records.ts'
import { attendsClass, requireHandKept, requireManagedStudent, requireOwnStudent, requireTaught } from './rights.ts'
import { addListedStudents, removeStudent } from './students.ts'
import { tellRoster } from './tellRoster.ts'

/**
 * Shared by enrolling and renaming, so that both hold a name to the same limit.
 */
const studentName = name(LONGEST_NAME)

/** Who is in a class, for its teachers. */
export const rosters = resource({
  'POST /section/findFullyLoadedSectionById': {
    access: 'staff',
    body: { sectionId: id },
    answer: (call) =>
      toDetails(call.db, call.user.id, requireTaught(call, call.body.sectionId), { withPictures: true }),
  },
  'GET /section/:sectionId/students': {
    access: 'staff',
    answer: (call) => findStudents(call.db, requireTaught(call, call.params.sectionId).id),
  },
  'POST /section/enrollStudents': {
    access: 'CLASS_MANAGE',
    body: {
      sectionId: id,
      students: z
        .array(z.object({ firstName: studentName, lastName: studentName, sameAs: z.string().max(64).optional() }))
        .min(1)
        .max(MOST_NEW_STUDENTS),
    },
    answer: (call) => {
      // A class whose list may not be changed by hand is refused before its roster type is looked
      // at.
      const section = requireHandKept(call, call.body.sectionId)
      // Names can be entered only where teachers fill the list. Removing a student, below, doesn't
      // ask this.
      if (section.rosterType.id !== ROSTER_TYPES.TEACHER) throw refusal(409, CLASS_REFUSALS.notEditable)
      const { students } = call.body
      // Maps places in the sent list to accounts that exist already. With three names and known =
      // {1 → x}, accounts are made for places 0 and 2, and ids is [new, x, new].
      const known = findMeantStudents(call, section.id, students)
      const ids = addListedStudents(call, section.id, students, known)
      tellRoster(call, section.id, ids)
      // Students who were in the class before are answered too if the list meant them, as ids
      // holds every place's account whether or not it was newly added.
      return findStudents(call.db, section.id).filter((student) => ids.includes(student.id))
    },
  },
  'POST /section/removeStudentEnrollment': {
    access: 'CLASS_MANAGE',
    body: { sectionId: id, studentId: id },
    answer: (call) => {
      const { sectionId, studentId } = call.body
      requireHandKept(call, sectionId)
      // Who has gone already is what a second press asks for.
      if (attendsClass(call.db, studentId, sectionId)) removeStudent(call, sectionId, studentId)
    },
  },
  'POST /classroom/updateStudentName': {
    access: 'CLASS_MANAGE',
    body: {
      id,
      firstName: studentName.optional(),
      lastName: studentName.optional(),
      username: line.trim().max(254).optional(),
    },
    answer: (call) => {
      const { db, body } = call
      requireManagedStudent(call, body.id)
      // Undefined means that the login stays. Sending the present one back with a new last name is
      // therefore no change of login, and needs no more than the right to manage the student.
      const login = body.username === findUser(db, body.id)?.login ? undefined : body.username
      if (login && isLoginOfAnother(db, login, body.id)) throw refusal(409, CLASS_REFUSALS.nameTaken).at('username')
      if (login) requireOwnStudent(call, body.id)
      db.together(() => {
        // Null keeps the stored value: with only lastName sent, coalesce(null, first_name) leaves
        // the first name as it is.
        db.run(
          'UPDATE account SET first_name = coalesce(?, first_name), last_name = coalesce(?, last_name) WHERE id = ?',
          ...[body.firstName ?? null, body.lastName ?? null, body.id],
        )
        if (login) setLogin(db, body.id, login)
      })
      // A name shows in every class of the student, so the teachers of all of them are told, not
      // only the caller.
      const classIds = db.values<string>('SELECT class_id FROM class_student WHERE account_id = ?', body.id)
      for (const classId of classIds) tellRoster(call, classId)
    },
  },
  /** Refused where the change would be, so that nobody types a password in vain. */
  'POST /staff/student/password/check': {
    access: 'CLASS_MANAGE',
    body: { studentId: id },
    answer: (call) => requireOwnStudent(call, call.body.studentId),
  },
  'POST /staff/student/password/change': {
    access: 'CLASS_MANAGE',
    body: { studentId: id, newPassword: line, repeatNewPassword: line },
    answer: async (call) => {
      const { studentId, newPassword, repeatNewPassword } = call.body
      // A function, because the right is asked here before the passwords are judged, and
      // setPassword is given it as well.
      const checkRight = () => requireOwnStudent(call, studentId)
      checkRight()
      if (!isGoodPassword(newPassword)) throw refusal(400, 'error.password.rules.not.met').at('newPassword')
      if (newPassword !== repeatNewPassword) {
        throw refusal(400, 'class.roster.changePassword.errors.mismatch').at('repeatNewPassword')
      }
      // Awaited before cutOff, so a password change that fails cuts nobody off.
      await setPassword(call, studentId, newPassword, checkRight)
      cutOff(call, studentId)
    },
  },
})
