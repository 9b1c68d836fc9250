import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { newSecret } from '../../auth/secrets.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { findClass, findClasses } from '../classes/records.ts'
import { newCode } from './newCode.ts'
import { findPrepared, findRunning, findRunningByCode, findRunningOfTeacher, type SessionRow } from './records.ts'
import { stopSession } from './stopSession.ts'
import { tellStudents } from './syncSession.ts'
import { isTaughtOn } from './whoTeaches.ts'

/** Another page of the teacher's may be about to start what it has prepared. */
const PREPARED_TIME = 60_000

/** Prepares a session with one of the teacher's classes, or an ad hoc one with a code of its own. */
export function prepareSession(call: Call, teacherId: string, classId: string | undefined): SessionRow {
  const { db, now } = call
  const section = classId ? findClass(db, teacherId, classId) : undefined
  if (classId && !section) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const code = section?.classCode ?? newCode(db)
  db.run(
    'DELETE FROM class_session WHERE teacher_id = ? AND started_at IS NULL AND (code = ? OR created_at < ?)',
    teacherId,
    code,
    now - PREPARED_TIME,
  )
  db.run(
    'INSERT INTO class_session (token, code, teacher_id, class_id, created_at) VALUES (?, ?, ?, ?, ?)',
    newSecret(),
    code,
    teacherId,
    section?.id ?? null,
    now,
  )
  return findPrepared(db, teacherId, code)!
}

/** Starts the session of a code. A teacher has one running session, so the others end, or a colleague goes on with their class. */
export function startSession(call: Call, teacherId: string, code: string): SessionRow {
  const { db, now, bus } = call
  const running = findRunningByCode(db, code, now)
  const isOwn = running?.teacherId === teacherId
  const section = findClasses(db, teacherId).find(({ classCode }) => classCode.toUpperCase() === code.toUpperCase())
  const prepared = findPrepared(db, teacherId, code)
  if (!isOwn && !section && !prepared) throw refusal(403, MESSAGE_KEYS.accessDenied)
  if (running && !isOwn && bus.isHeard(`${running.token}.presenter`)) {
    throw refusal(409, SESSION_REFUSALS.tooMany)
  }
  for (const other of findRunningOfTeacher(db, teacherId, now)) {
    if (other.token !== running?.token) stopSession(call, other, { isTaughtOn: isTaughtOn(call, other) })
  }
  if (running && isOwn) return running
  if (running) stopSession(call, running)
  const { token, classId } = prepared ?? prepareSession(call, teacherId, section?.id)
  const trackerId = call.newId()
  db.together(() => {
    db.run(
      'INSERT INTO session_tracker (id, class_id, teacher_id, started_at, is_idle) VALUES (?, ?, ?, ?, 1)',
      trackerId,
      classId,
      teacherId,
      now,
    )
    db.run('UPDATE class_session SET started_at = ?, tracker_id = ? WHERE token = ?', now, trackerId, token)
  })
  const started = findRunning(db, token, now)!
  tellStudents(call, started)
  return started
}
