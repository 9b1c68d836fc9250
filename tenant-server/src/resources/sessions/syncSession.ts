import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { SESSION_MESSAGE_TYPES, type SessionMessageType } from '../../../contract/sessions.ts'
import { tellNews } from '../collaboration/tellNews.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import { findRunning, type SessionCall, type SessionRow } from './records.ts'

/** Tells a session's presenters its whole record, after it has changed. */
export function syncSession(call: SessionCall, sessionToken: string): void {
  const session = findRunning(call.db, sessionToken, call.now)
  if (!session) return
  tell(call, `${sessionToken}.presenter`, SESSION_MESSAGE_TYPES.SESSION_SYNC, toSessionRecord(call, session))
}

/** Pauses or resumes a session. Telling the learners is up to whoever asks for it. */
export function setPaused(call: SessionCall, sessionToken: string, isPaused: boolean): void {
  const state = isPaused ? 'PAUSE' : 'RESUME'
  const sql = 'UPDATE class_session SET state = ? WHERE token = ? AND state IS NOT ?'
  if (call.db.run(sql, state, sessionToken, state)) syncSession(call, sessionToken)
}

/** Says something at one of a session's addresses in the school's own name. */
export function tell({ bus, now }: SessionCall, address: string, type: SessionMessageType, data: object): void {
  const { VERSION, SOURCE } = PROTOCOL
  bus.publish(address, { type, version: VERSION.v3, sourceSystem: SOURCE.orvanta, uncompressed: true, data, ts: now })
}

/** The open pages of a class's students have the way into its session for as long as it runs. */
export function tellStudents({ db, bus }: SessionCall, { classId }: SessionRow): void {
  if (!classId) return
  const studentIds = db.values<string>('SELECT account_id FROM class_student WHERE class_id = ?', classId)
  tellNews(bus, studentIds, { type: 'session', id: classId })
}

/** The presenters' pages read the list of those who take part again. */
export function tellOfMembers(call: SessionCall, sessionToken: string): void {
  tell(call, `${sessionToken}.presenter`, SESSION_MESSAGE_TYPES.USERS_UPDATED, { sessionToken })
}

/** A session as its pages read it. */
export function toSessionRecord(call: SessionCall, session: SessionRow) {
  const record = {
    sessionToken: session.token,
    sessionCode: session.code,
    sectionId: session.classId,
    sectionName: session.className,
    sessionState: session.state,
    sessionTrackerId: session.trackerId,
    bluePrintLessonId: session.lessonId,
    bluePrintLessonName: session.lessonName,
    tempLessonId: session.tempLessonId,
    sourceSystem: PROTOCOL.SOURCE.orvanta,
  }
  for (const kind of ACTIVITY_KINDS) Object.assign(record, kind.describe?.(call, session))
  return record
}
