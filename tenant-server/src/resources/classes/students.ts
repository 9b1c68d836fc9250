import { addUser, findUserByLogin } from '../../auth/users.ts'
import type { Means } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { assignToNewcomer } from '../assignments/recipients.ts'
import { findPlaces, findRunningOfClass, type SessionCall } from '../sessions/records.ts'
import { removeMember } from '../sessions/removeMember.ts'

interface Name {
  firstName: string
  lastName: string
}

type Making = Pick<Means, 'db' | 'newId'>

export function addToClass(db: Store, classId: string, studentId: string): void {
  const sql = 'INSERT OR IGNORE INTO class_student (class_id, account_id) VALUES (?, ?)'
  db.together(() => db.run(sql, classId, studentId) && assignToNewcomer(db, classId, studentId))
}

/** Every name becomes a new account: a teacher who could name one that exists could take over any child's. */
export function addListedStudents(call: Making, classId: string, names: readonly Name[]): string[] {
  return call.db.together(() =>
    names.map((name) => {
      const id = addStudentAccount(call, name)
      call.db.run('INSERT INTO listed_student (account_id) VALUES (?)', id)
      addToClass(call.db, classId, id)
      return id
    }),
  )
}

/** An account without a password, with a user name made of the student's own. */
export function addStudentAccount({ db, newId }: Making, { firstName, lastName }: Name): string {
  const words = `${firstName} ${lastName}`
    .normalize('NFD')
    .replace(/\p{M}|'/gu, '')
    .toLowerCase()
  const stem = words.match(/[a-z\d]+/g)?.join('.') ?? 'student'
  let login = stem
  for (let count = 2; findUserByLogin(db, login); count++) login = `${stem}${count}`
  const id = newId()
  addUser(db, { id, login, type: 'STUDENT', firstName, lastName, password: null, termsAcceptedAt: null })
  return id
}

/** Ends a student's groups, invitations and place in the live session. The account and its results stay. */
export function removeStudent(call: SessionCall, classId: string, studentId: string): void {
  const { db, now, bus } = call
  db.together(() => {
    db.run('DELETE FROM class_student WHERE class_id = ? AND account_id = ?', classId, studentId)
    db.run('DELETE FROM parent_invitation WHERE class_id = ? AND student_id = ?', classId, studentId)
    db.run(
      `DELETE FROM student_group_member WHERE account_id = ? AND group_id IN (
         SELECT student_group.id FROM student_group JOIN grouping ON grouping.id = grouping_id AND class_id = ?)`,
      studentId,
      classId,
    )
    const places = findRunningOfClass(db, classId, now).flatMap(({ token }) => findPlaces(db, token, now))
    for (const member of places) if (member.studentId === studentId) removeMember(call, member)
  })
  bus.review()
}
