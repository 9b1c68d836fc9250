import { proposeLogin } from '#foundation/users/proposeLogin.ts'
import { addUser, isLoginOfAnother } from '../../auth/users.ts'
import type { Means } from '../../http/resource.ts'
import { findFreeNumber } from '../../store/findFreeNumber.ts'
import type { Store } from '../../store/Store.ts'
import { assignToNewcomer } from '../assignments/recipients.ts'
import { findPlaces, findRunningOfClass, type SessionCall } from '../sessions/records.ts'
import { removeMember } from '../sessions/removeMember.ts'
import type { Asking } from './rights.ts'
import { tellRoster } from './tellRoster.ts'

interface Name {
  firstName: string
  lastName: string
}

type Making = Pick<Means, 'db' | 'newId'>

/** False for somebody who is in the class already. */
export function addToClass(db: Store, classId: string, studentId: string, since = 0): boolean {
  const sql = 'INSERT OR IGNORE INTO class_student (class_id, account_id, since) VALUES (?, ?, ?)'
  return db.together(() => {
    const isNew = db.run(sql, classId, studentId, since) > 0
    if (isNew) assignToNewcomer(db, classId, studentId)
    return isNew
  })
}

/** Every name becomes a new account, but for those at whose places `known` has one. */
export function addListedStudents(
  call: Making & Asking & { now: number },
  classId: string,
  names: readonly Name[],
  known: ReadonlyMap<number, string> = new Map(),
): string[] {
  const { db, now, user } = call
  const list = (name: Name) => {
    const id = addStudentAccount(call, name)
    db.run('INSERT INTO listed_student (account_id, teacher_id) VALUES (?, ?)', id, user.id)
    return id
  }
  return db.together(() =>
    names.map((name, place) => {
      const id = known.get(place) ?? list(name)
      addToClass(db, classId, id, now)
      return id
    }),
  )
}

/** An account without a password, with a user name made of the student's own. */
export function addStudentAccount({ db, newId }: Making, { firstName, lastName }: Name): string {
  // All students share the second whose names have no Latin letters.
  const stem = proposeLogin({ firstName, lastName }) || 'student'
  const numbered = (number: number) => (number === 1 ? stem : `${stem}${number}`)
  const login = numbered(findFreeNumber((number) => isLoginOfAnother(db, numbered(number))))
  const id = newId()
  addUser(db, { id, login, type: 'STUDENT', firstName, lastName, password: null, termsAcceptedAt: null })
  return id
}

/** Ends a student's groups and place in the live session. The account and its results stay. */
export function removeStudent(call: SessionCall, classId: string, studentId: string): void {
  const { db, now, bus } = call
  db.together(() => {
    db.run('DELETE FROM class_student WHERE class_id = ? AND account_id = ?', classId, studentId)
    db.run(
      `DELETE FROM student_group_member WHERE account_id = ? AND group_id IN (
         SELECT student_group.id FROM student_group JOIN grouping ON grouping.id = grouping_id AND class_id = ?)`,
      studentId,
      classId,
    )
    const places = findRunningOfClass(db, classId, now).flatMap(({ token }) => findPlaces(db, token, now))
    for (const member of places) if (member.studentId === studentId) removeMember(call, member)
  })
  tellRoster(call, classId, [studentId])
  bus.review()
}
