import { randomInt } from 'node:crypto'
import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { newSecret } from '../../auth/secrets.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { findClass, findClasses } from '../classes/records.ts'
import {
  findPrepared,
  findRunning,
  findRunningByCode,
  findRunningOfTeacher,
  removeEnded,
  type SessionRow,
} from './records.ts'

/** Without letters and digits that look alike on a board. */
const CODE_SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const CODE_LENGTH = 5

/** Prepares a session with one of the teacher's classes, or an ad hoc one with a code of its own. */
export function prepareSession({ db, now }: Call, teacherId: string, classId: string | undefined): SessionRow {
  const section = classId ? findClass(db, teacherId, classId) : undefined
  if (classId && !section) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const code = section?.classCode ?? newCode(db)
  db.run('DELETE FROM class_session WHERE teacher_id = ? AND started_at IS NULL', teacherId)
  removeEnded(db, now)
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

/** Starts the session of a code. A teacher has one running session, so the others end. */
export function startSession(call: Call, teacherId: string, code: string): SessionRow {
  const { db, now, bus } = call
  const running = findRunningByCode(db, code, now)
  const isOwn = running?.teacherId === teacherId
  const section = findClasses(db, teacherId).find(({ classCode }) => classCode.toUpperCase() === code.toUpperCase())
  const prepared = findPrepared(db, teacherId, code)
  if (!isOwn && !section && !prepared) throw refusal(403, MESSAGE_KEYS.accessDenied)
  if (running && !isOwn && bus.isHeard(`${running.token}.presenter`)) {
    throw refusal(409, 'error.concurrent.sessions.exceeded')
  }
  for (const other of findRunningOfTeacher(db, teacherId, now)) {
    if (other.token !== running?.token) stopSession(call, other)
  }
  if (running && isOwn) return running
  if (running) stopSession(call, running)
  const { token } = prepared ?? prepareSession(call, teacherId, section?.id)
  db.run('UPDATE class_session SET started_at = ? WHERE token = ?', now, token)
  return findRunning(db, token, now)!
}

/** Ends a session; its pages hear of it before their channels close. */
export function stopSession({ db, now, bus }: Call, { token }: SessionRow): void {
  bus.publish(token, disconnectMessage(token, now))
  db.run('DELETE FROM class_session WHERE token = ?', token)
  bus.review()
}

/** Tells pages that they no longer take part. */
export function disconnectMessage(sessionToken: string, now: number) {
  return {
    type: 'disconnect',
    version: PROTOCOL.VERSION.v3,
    sourceSystem: PROTOCOL.SOURCE.orvanta,
    uncompressed: true,
    data: { sessionToken },
    ts: now,
  }
}

function newCode(db: Store): string {
  for (;;) {
    const code = Array.from({ length: CODE_LENGTH }, () => CODE_SIGNS[randomInt(CODE_SIGNS.length)]).join('')
    const used = 'SELECT 1 FROM class WHERE code = ? UNION ALL SELECT 1 FROM class_session WHERE code = ?'
    if (!db.one(used, code, code)) return code
  }
}
