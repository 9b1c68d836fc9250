import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { CLASS_REFUSALS, type SectionRecord } from '../../../contract/classes.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { isOver } from './isOver.ts'
import { findClass, findOwnClasses } from './records.ts'

export interface Asking {
  db: Store
  user: User
}

/** What is unknown and what is somebody else's get the same answer. */
export const denied = () => refusal(403, MESSAGE_KEYS.accessDenied)

/** Its teacher or one of its co-teachers. */
export function teachesClass(db: Store, userId: string, classId: string | null): boolean {
  return db.one('SELECT 1 FROM class_teacher WHERE account_id = ? AND class_id = ?', userId, classId) !== undefined
}

/** A student who is on its list now. */
export function attendsClass(db: Store, userId: string, classId: string | null): boolean {
  return db.one('SELECT 1 FROM class_student WHERE account_id = ? AND class_id = ?', userId, classId) !== undefined
}

/** The student is in one of the teacher's classes now. */
export function teachesStudent(db: Store, userId: string, studentId: string): boolean {
  const sql = `SELECT 1 FROM class_student JOIN class_teacher USING (class_id)
    WHERE class_teacher.account_id = ? AND class_student.account_id = ?`
  return db.one(sql, userId, studentId) !== undefined
}

/** Students put themselves on its list. That of a Google class is Google's. */
export function takesNewcomers({ rosterType, externalProvider }: SectionRecord): boolean {
  return rosterType.id === ROSTER_TYPES.STUDENT && !externalProvider
}

/** A class for one of its teachers. */
export function requireTaught({ db, user }: Asking, classId: string | undefined): SectionRecord {
  const section = findClass(db, user.id, classId ?? '')
  if (!section) throw denied()
  return section
}

/** A class for one of its teachers or students. */
export function requireOwn({ db, user }: Asking, classId: string): SectionRecord {
  if (user.type !== 'STUDENT') return requireTaught({ db, user }, classId)
  const section = findOwnClasses(db, user).find(({ id }) => id === classId)
  if (!section) throw denied()
  return section
}

/** A taught class that the school's information system doesn't keep. */
export function requireEditable(asking: Asking, classId: string): SectionRecord {
  const section = requireTaught(asking, classId)
  if (!section.editable) throw refusal(409, CLASS_REFUSALS.notEditable)
  return section
}

/** A taught class that no other system keeps. */
export function requireHandKept(asking: Asking, classId: string): SectionRecord {
  const section = requireEditable(asking, classId)
  if (section.externalProvider) throw refusal(409, CLASS_REFUSALS.notEditable)
  return section
}

export function requireStudent({ db, user }: Asking, studentId: string): void {
  if (!teachesStudent(db, user.id, studentId)) throw denied()
}

/**
 * A student whose account is up to the caller alone. Who sets a password can sign in with it, and would read the classes of
 * colleagues too.
 */
export function requireOwnStudent(asking: Asking & { now: number }, studentId: string): void {
  requireManagedStudent(asking, studentId)
  if (isTaughtByOthers(asking, studentId)) throw refusal(409, CLASS_REFUSALS.sharedStudent)
}

/** The student belongs to a running class that others teach without the caller. */
export function isTaughtByOthers({ db, now, user }: Asking & { now: number }, studentId: string): boolean {
  const sql = `SELECT class_id FROM class_student own WHERE account_id = ? AND NOT EXISTS (
    SELECT 1 FROM class_teacher WHERE class_id = own.class_id AND account_id = ?)`
  return db.values<string>(sql, studentId, user.id).some((id) => !isOver(db, id, now))
}

/** A student whose name the caller may change. */
export function requireManagedStudent(asking: Asking, studentId: string): void {
  requireStudent(asking, studentId)
  const sql = `SELECT 1 FROM account WHERE id = ? AND type = 'STUDENT' AND NOT is_external
    AND NOT EXISTS (SELECT 1 FROM provider_identity WHERE account_id = account.id)`
  if (!asking.db.one(sql, studentId)) throw denied()
}
