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
/** Whoever goes from one page to the next leaves as well. */
const PAGE_CHANGE = 2 * LEAVE_TIME

const presentersOf = ({ token }: Pick<SessionRow, 'token'>) => `${token}.presenter`

/** A teacher's page is open on it. */
export const isTaught = ({ bus }: SessionCall, session: SessionRow): boolean => bus.isHeard(presentersOf(session))

/** Its teacher has gone, and is no longer awaited. */
export const isAbandoned = ({ now }: SessionCall, { leftAt }: SessionRow): boolean =>
  leftAt > 0 && leftAt <= now - SHORT_ABSENCE

/**
 * A teacher has connected the class, started an activity or sent a card. A page that opens or finds its way back teaches
 * nobody: it may lie open in the staff room.
 */
export function noteTaught(call: SessionCall, token: string): void {
  call.db.run('UPDATE class_session SET taught_at = ? WHERE token = ?', call.now, token)
  leadClassOn(call, token)
}

/** Once the last who taught the class has signed out, whoever comes next has it, as at a board that they share. */
export function noteTeacherCame(call: SessionCall, token: string): void {
  call.db.run('UPDATE class_session SET left_at = 0, signed_out = 0 WHERE token = ?', token)
  const colleagues = findSessionsOfClass(call, token).filter((one) => one.token !== token)
  const [last] = colleagues.sort((a, b) => b.taughtAt - a.taughtAt)
  if (last?.signedOut) noteTaught(call, token)
  else leadClassOn(call, token)
}

/** By the time a lost connection counts, a colleague may have signed in at the same board. Who signs out isn't awaited. */
export function noteTeacherLeft(call: SessionCall, token: string, hasSignedOut = false): void {
  const { db, now } = call
  noteAbsence(call, token, now - (hasSignedOut ? SHORT_ABSENCE : LEAVE_TIME))
  if (hasSignedOut) db.run('UPDATE class_session SET signed_out = 1 WHERE token = ?', token)
  const session = findRunning(db, token, now)
  if (session) leadOn(call, session)
}

/** A teacher signs out, whose pages may have closed a moment before. */
export function noteSignedOut(call: SessionCall, teacherId: string): void {
  for (const { token, leftAt } of findRunningOfTeacher(call.db, teacherId, call.now))
    if (leftAt) noteTeacherLeft(call, token, true)
}

/**
 * Whether the learner's session was left by a teacher who is no longer awaited, and a colleague has taught the class since.
 * An assessment goes on without its teacher.
 */
export function isTaughtElsewhere(call: SessionCall, member: Member): boolean {
  const own = findRunning(call.db, member.sessionToken, call.now)
  if (!isLearner(member) || !own || !isAbandoned(call, own)) return false
  return findSuccessors(call, own).length > 0 && !ACTIVITY_KINDS.some((kind) => kind.keeps?.(call, member))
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

function noteAbsence({ db }: SessionCall, token: string, leftAt: number): void {
  db.run('UPDATE class_session SET left_at = ? WHERE token = ?', leftAt, token)
}

/** The sessions of colleagues who are there, and have taught the class since its teacher left this one. */
function findSuccessors(call: SessionCall, { classId, leftAt }: SessionRow): SessionRow[] {
  const running = classId ? findRunningOfClass(call.db, classId, call.now) : []
  return running.filter((one) => one.taughtAt > leftAt && isTaught(call, one))
}

function leadClassOn(call: SessionCall, token: string): void {
  for (const session of findSessionsOfClass(call, token)) leadOn(call, session)
}

/** The running sessions of the class that this one belongs to. */
function findSessionsOfClass({ db, now }: SessionCall, token: string): SessionRow[] {
  const classId = findRunning(db, token, now)?.classId
  return classId ? findRunningOfClass(db, classId, now) : []
}

function leadOn(call: SessionCall, session: SessionRow): void {
  const absence = session.leftAt && call.now - session.leftAt
  if (!absence) return
  // Whoever was there before, with learners, teaches the other half of the class. Any other colleague means these.
  const isReplaced = () =>
    findSuccessors(call, session).some(
      ({ token, startedAt }) => Number(startedAt) > session.leftAt || !findMembers(call, token).some(isLearner),
    )
  if (absence > PAGE_CHANGE && !isAbandoned(call, session) && isReplaced())
    noteAbsence(call, session.token, call.now - SHORT_ABSENCE)
  const deserted =
    absence > LONG_ABSENCE ? ACTIVITY_KINDS.filter((kind) => kind.isForTeacher && kind.describe?.(call, session)) : []
  for (const member of findMembers(call, session.token)) {
    if (isTaughtElsewhere(call, member) || (deserted.length > 0 && isLearner(member)))
      tell(call, addressOf(member), SESSION_MESSAGE_TYPES.TEACHER_GONE, { sessionToken: session.token })
  }
  for (const kind of deserted) kind.stop(call, session)
}
