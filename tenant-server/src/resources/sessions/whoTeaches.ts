import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { LEAVE_TIME } from '../../bus/Bus.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import {
  addressOf,
  findAllRunning,
  findMembers,
  findRunning,
  findRunningOfClass,
  findRunningOfTeacher,
  isLearner,
  type Member,
  type SessionCall,
  type SessionRow,
} from './records.ts'
import { tell } from './syncSession.ts'

/** A teacher who is away for no longer has lost the network, or starts the board again. */
export const SHORT_ABSENCE = 5 * 60_000
/** By then the lesson is over, and nobody waits for a poll's answers. */
export const LONG_ABSENCE = 30 * 60_000

const presentersOf = ({ token }: Pick<SessionRow, 'token'>) => `${token}.presenter`

/** A teacher's page is open on it. */
export const isTaught = ({ bus }: SessionCall, session: SessionRow): boolean => bus.isHeard(presentersOf(session))

/** Those whom a colleague has left come along. */
export function noteTeacherCame(call: SessionCall, token: string): void {
  const { db, now } = call
  const sql = 'UPDATE class_session SET taught_at = iif(left_at > ?, taught_at, ?), left_at = 0 WHERE token = ?'
  db.run(sql, now - SHORT_ABSENCE, now, token)
  const classId = findRunning(db, token, now)?.classId
  if (classId) for (const session of findRunningOfClass(db, classId, now)) leadOn(call, session)
}

/** By the time a lost connection counts, a colleague may have signed in at the same board. Who signs out isn't awaited. */
export function noteTeacherLeft(call: SessionCall, token: string, hasSignedOut = false): void {
  const { db, now } = call
  const leftAt = now - (hasSignedOut ? SHORT_ABSENCE : LEAVE_TIME)
  db.run('UPDATE class_session SET left_at = ? WHERE token = ?', leftAt, token)
  const session = findRunning(db, token, now)
  if (session) leadOn(call, session)
}

/** A teacher signs out, whose pages may have closed a moment before. */
export function noteSignedOut(call: SessionCall, teacherId: string): void {
  for (const { token, leftAt } of findRunningOfTeacher(call.db, teacherId, call.now))
    if (leftAt) noteTeacherLeft(call, token, true)
}

/**
 * Whether the learner's session was left open by a teacher after whom a colleague has come to the class. A colleague who
 * was there when the teacher left may teach the other half of it, so the learner waits a while for the teacher to return,
 * and so does a page that `isOpen` with a poll on it. An assessment goes on without its teacher.
 */
export function isTaughtElsewhere(call: SessionCall, member: Member, isOpen = false): boolean {
  const { db, now } = call
  const own = findRunning(db, member.sessionToken, now)
  if (!isLearner(member) || !own?.classId || !own.leftAt) return false
  const isShort = own.leftAt > now - SHORT_ABSENCE
  if (ACTIVITY_KINDS.some((kind) => kind.keeps?.(call, member, isShort && isOpen))) return false
  const since = isShort ? own.leftAt : own.taughtAt
  return findRunningOfClass(db, own.classId, now).some((one) => one.taughtAt > since && isTaught(call, one))
}

/**
 * Looks after the learners whose teacher has left: they follow a colleague, and no poll holds them once nobody comes back to
 * it. The server calls it every minute.
 */
export function endAbsences(call: SessionCall): void {
  for (const session of findAllRunning(call.db, call.now)) {
    if (call.bus.isAttended(presentersOf(session))) continue
    // Whoever left while the server was down was never noted.
    if (!session.leftAt) noteTeacherLeft(call, session.token)
    else leadOn(call, session)
  }
}

function leadOn(call: SessionCall, session: SessionRow): void {
  const absence = session.leftAt && call.now - session.leftAt
  if (!absence) return
  const deserted =
    absence > LONG_ABSENCE ? ACTIVITY_KINDS.filter((kind) => kind.isForTeacher && kind.describe?.(call, session)) : []
  for (const member of findMembers(call, session.token)) {
    if (isTaughtElsewhere(call, member, true) || (deserted.length > 0 && isLearner(member)))
      tell(call, addressOf(member), SESSION_MESSAGE_TYPES.TEACHER_GONE, { sessionToken: session.token })
  }
  for (const kind of deserted) kind.stop(call, session)
}
