import type { Family } from '../../../contract/classes.ts'
import { hashSecret } from '../../auth/secrets.ts'
import type { Store } from '../../store/Store.ts'

const KEY_LASTS = 14 * 24 * 60 * 60_000

export interface Invitation {
  classId: string
  studentId: string
  email: string
}

/** An invitation holds while its class has the student. Who was removed by mistake comes back with it. */
const HOLDS = `EXISTS (SELECT 1 FROM class_student
  WHERE class_student.class_id = parent_invitation.class_id AND account_id = student_id)`

export function findFamily(db: Store, studentId: string): Family {
  return {
    registeredParents: db.all(
      'SELECT id AS globalId, name AS displayName, email FROM parent WHERE student_id = ? ORDER BY name_key(name)',
      studentId,
    ),
    pendingParents: db.all(
      `SELECT email, student_id AS studentGlobalId FROM parent_invitation WHERE student_id = ? AND ${HOLDS} ORDER BY email`,
      studentId,
    ),
  }
}

export function isParent(db: Store, studentId: string, email: string): boolean {
  return db.one('SELECT 1 FROM parent WHERE student_id = ? AND email = ?', studentId, email) !== undefined
}

/** An earlier key of the same address for the same child ends with it. */
export function keepInvitation(db: Store, now: number, key: string, { classId, studentId, email }: Invitation): void {
  db.run(
    'INSERT OR REPLACE INTO parent_invitation (key, class_id, student_id, email, ends_at) VALUES (?, ?, ?, ?, ?)',
    hashSecret(key),
    classId,
    studentId,
    email,
    now + KEY_LASTS,
  )
}

export function findInvitation(db: Store, now: number, key: string): (Invitation & { firstName: string }) | undefined {
  return db.one(
    `SELECT class_id AS classId, student_id AS studentId, parent_invitation.email, first_name AS firstName
     FROM parent_invitation JOIN account ON account.id = student_id WHERE key = ? AND ends_at > ? AND ${HOLDS}`,
    hashSecret(key),
    now,
  )
}

export function dropInvitation(db: Store, studentId: string, email: string): void {
  db.run('DELETE FROM parent_invitation WHERE student_id = ? AND email = ?', studentId, email)
}

/** Who has confirmed by this key. A parent opens the mail's link again, on another day or with a second press. */
export function findConfirmed(db: Store, key: string): { name: string; firstName: string } | undefined {
  return db.one(
    `SELECT name, first_name AS firstName FROM parent JOIN account ON account.id = student_id WHERE invitation_key = ?`,
    hashSecret(key),
  )
}

interface NewParent {
  id: string
  studentId: string
  email: string
  name: string
}

/** Uses the address's invitation up. */
export function addParent(db: Store, parent: NewParent, key?: string): void {
  const { id, studentId, email, name } = parent
  db.together(() => {
    dropInvitation(db, studentId, email)
    db.run(
      'INSERT OR IGNORE INTO parent (id, student_id, email, name, invitation_key) VALUES (?, ?, ?, ?, ?)',
      ...[id, studentId, email, name, key ? hashSecret(key) : null],
    )
  })
}
