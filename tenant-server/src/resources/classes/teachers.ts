import type { Store } from '../../store/Store.ts'
import { newCode } from '../sessions/newCode.ts'
import { findRunningOfClass, type SessionCall } from '../sessions/records.ts'
import { stopSession } from '../sessions/stopSession.ts'
import { syncSession } from '../sessions/syncSession.ts'

/** All teachers of the class have codes of their own, as the one whom the class's belonged to has left. */
const HAS_LEFT_CODE = `NOT EXISTS (
  SELECT 1 FROM class_teacher LEFT JOIN co_teacher_code own USING (class_id, account_id)
  WHERE class_id = class.id AND own.code IS NULL)`

/** Makes somebody a teacher of a class. Every one but the first gets a code of their own. */
export function addTeacher(db: Store, classId: string, teacherId: string, since = 0): void {
  db.together(() => {
    const isFirst = !db.one('SELECT 1 FROM class_teacher WHERE class_id = ?', classId)
    const sql = 'INSERT OR IGNORE INTO class_teacher (class_id, account_id, since) VALUES (?, ?, ?)'
    const isNew = db.run(sql, classId, teacherId, since)
    if (!isNew || isFirst) return
    db.run('INSERT INTO co_teacher_code (code, account_id, class_id) VALUES (?, ?, ?)', newCode(db), teacherId, classId)
  })
}

/**
 * One of several teachers leaves. Their code stays the class's, as its students know it: it leads them to the colleagues,
 * until one of these replaces their own.
 */
export function removeTeacher(call: SessionCall, classId: string, teacherId: string): void {
  const { db, now, bus } = call
  db.together(() => {
    for (const session of findRunningOfClass(db, classId, now)) {
      if (session.teacherId === teacherId) stopSession(call, session)
    }
    const inClass = 'session_token IN (SELECT token FROM class_session WHERE class_id = ?)'
    db.run(`DELETE FROM class_session_member WHERE account_id = ? AND ${inClass}`, teacherId, classId)
    db.run('DELETE FROM class_session WHERE class_id = ? AND teacher_id = ? AND started_at IS NULL', classId, teacherId)
    const own = 'WHERE class_id = ? AND account_id = ?'
    db.run(`INSERT INTO left_code SELECT code, class_id FROM co_teacher_code ${own}`, classId, teacherId)
    db.run(`DELETE FROM class_teacher ${own}`, classId, teacherId)
  })
  bus.review()
}

/**
 * Replaces a class's or a co-teacher's code, and with it one whose teacher has left the class. A session that runs under it
 * goes on under the new one.
 */
export function renewCode(call: SessionCall, classId: string, formerCode: string): string {
  const { db, now } = call
  const code = newCode(db)
  db.together(() => {
    if (db.run(`UPDATE class SET code = ? WHERE id = ? AND ${HAS_LEFT_CODE}`, formerCode, classId))
      db.run('DELETE FROM co_teacher_code WHERE code = ?', formerCode)
    db.run('DELETE FROM left_code WHERE class_id = ?', classId)
    for (const table of ['class', 'co_teacher_code', 'class_session']) {
      db.run(`UPDATE ${table} SET code = ? WHERE code = ?`, code, formerCode)
    }
  })
  for (const session of findRunningOfClass(db, classId, now)) {
    if (session.code === code) syncSession(call, session.token)
  }
  return code
}
