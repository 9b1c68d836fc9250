import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import type { Session } from '../../auth/sessions.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import {
  addressOf,
  findAllRunning,
  findMember,
  findMembers,
  findRunning,
  findRunningOfClass,
  findRunningOfTeacher,
  isLearner,
  type Member,
  renewDay,
  type SessionCall,
  type SessionRow,
} from './records.ts'
import { tell } from './syncSession.ts'

/*
 * Each teacher of a class has a session of their own with it, which is taught at one browser: that of the board in the
 * classroom, or of the teacher's laptop. A page that opens elsewhere, as in the staff room, teaches nobody.
 */

/** A teacher who is away for no longer has lost the network, or starts the board again. */
export const SHORT_ABSENCE = 5 * 60_000
/** By then the lesson is over, and nobody waits for a poll's answers. */
export const LONG_ABSENCE = 30 * 60_000

type Browser = Session['browser'] | undefined

const presentersOf = ({ token }: Pick<SessionRow, 'token'>) => `${token}.presenter`

/** A session that was begun before browsers were noted is taught wherever its teacher is. */
const isTaughtAt = ({ browser }: SessionRow, other: Browser) => browser === null || browser === other

/** A page is open on it where it is taught. */
export function isTaught({ bus }: SessionCall, session: SessionRow): boolean {
  return bus.isHeardBy(presentersOf(session), (who) => isTaughtAt(session, who.browser))
}

/** Its teacher has gone, and is no longer awaited. */
export const isAbandoned = ({ now }: SessionCall, { leftAt }: SessionRow): boolean =>
  leftAt > 0 && leftAt <= now - SHORT_ABSENCE

/** In this browser, a teacher has taken the class, presents something to it, has started an activity or sent a card. */
export function noteTaught(call: SessionCall, token: string, browser: Browser): void {
  const sql = 'UPDATE class_session SET browser = ?, taught_at = ?, left_at = 0 WHERE token = ?'
  call.db.run(sql, browser ?? null, call.now, token)
  renewDay(call.db, token, call.now)
  // A browser holds one sign-in, so whoever taught the class here before has gone, even without a word.
  for (const other of findSessionsOfClass(call, token))
    if (browser && other.browser === browser && other.token !== token) noteSignedOff(call, other)
  leadClassOn(call, token)
}

/**
 * A teacher has connected the class, or looks who is there. That teaches it here, unless a page of theirs does so elsewhere.
 * Who does so while a colleague has learners there can be joined, and doesn't take those over once the colleague leaves.
 */
export function noteConnected(call: SessionCall, session: SessionRow, browser: Browser): void {
  if (!isTaughtAt(session, browser) && isTaught(call, session)) return
  const colleagues = findSessionsOfClass(call, session.token).filter(({ token }) => token !== session.token)
  if (colleagues.some((one) => one.browser !== browser && hasLearnersThere(call, one)))
    call.db.run('UPDATE class_session SET browser = ?, left_at = 0 WHERE token = ?', browser ?? null, session.token)
  else noteTaught(call, session.token, browser)
}

/** A teacher's page has opened. Where a colleague has taught the class last, that is enough to take it up. */
export function notePageCame(call: SessionCall, token: string, browser: Browser): void {
  const taughtHere = findSessionsOfClass(call, token).filter((one) => browser && one.browser === browser)
  const [last] = taughtHere.sort((a, b) => b.taughtAt - a.taughtAt)
  const session = findRunning(call.db, token, call.now)
  if (last && last.token !== token) noteTaught(call, token, browser)
  else if (session && isTaughtAt(session, browser)) {
    if (isAbandoned(call, session)) renewDay(call.db, token, call.now)
    noteAbsence(call, session, 0)
    leadClassOn(call, token)
  }
}

export function notePageLeft(call: SessionCall, token: string): void {
  const session = findRunning(call.db, token, call.now)
  if (session && !session.leftAt && !isTaught(call, session)) noteAbsence(call, session, call.now)
}

/** Who signs out where the class is taught isn't awaited, whatever the same teacher has open elsewhere. */
export function noteSignedOut(call: SessionCall, { user, browser }: Pick<Session, 'user' | 'browser'>): void {
  for (const session of findRunningOfTeacher(call.db, user.id, call.now)) {
    if (!isTaughtAt(session, browser)) continue
    noteSignedOff(call, session)
    leadClassOn(call, session.token)
  }
}

/**
 * Whether the learner's session was left by a teacher who is no longer awaited, and a colleague has taught the class since.
 * An assessment goes on without its teacher.
 */
export function isTaughtElsewhere(call: SessionCall, member: Member): boolean {
  const own = findRunning(call.db, member.sessionToken, call.now)
  if (!isLearner(member) || !own || !isAbandoned(call, own)) return false
  return hasSuccessor(call, own) && !ACTIVITY_KINDS.some((kind) => kind.keeps?.(call, member))
}

/** A learner's page has opened, or is back: the phone may have slept while the teachers changed. */
export function noteLearnerCame(call: SessionCall, userToken: string): void {
  const member = findMember(call.db, userToken, call.now)
  if (member && isTaughtElsewhere(call, member)) tellGone(call, member)
}

/**
 * Looks after the learners whose teacher has left: they follow a colleague, and no poll holds them once nobody comes back to
 * it. The server calls it every minute.
 */
export function endAbsences(call: SessionCall): void {
  for (const session of findAllRunning(call.db, call.now)) {
    if (isTaught(call, session)) continue
    // Whoever left while the server was down was never noted.
    if (!session.leftAt) noteAbsence(call, session, call.now)
    else leadOn(call, session)
  }
}

function noteAbsence({ db }: SessionCall, { token }: SessionRow, leftAt: number): void {
  db.run('UPDATE class_session SET left_at = ? WHERE token = ?', leftAt, token)
}

function noteSignedOff(call: SessionCall, session: SessionRow): void {
  if (!isAbandoned(call, session)) noteAbsence(call, session, call.now - SHORT_ABSENCE)
}

/** Whether a colleague is there who has taught the class since its teacher left this one. */
function hasSuccessor(call: SessionCall, { token, leftAt }: SessionRow): boolean {
  return findSessionsOfClass(call, token).some((one) => one.taughtAt > leftAt && isTaught(call, one))
}

function hasLearnersThere(call: SessionCall, session: SessionRow): boolean {
  if (isAbandoned(call, session) || !isTaught(call, session)) return false
  return findMembers(call, session.token).some((one) => isLearner(one) && call.bus.isHeard(addressOf(one)))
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
  if (!isAbandoned(call, session)) return
  // Its teacher may still look on from another device.
  const isDeserted = session.leftAt <= call.now - LONG_ABSENCE && !call.bus.isHeard(presentersOf(session))
  const deserted = isDeserted
    ? ACTIVITY_KINDS.filter((kind) => kind.isForTeacher && kind.describe?.(call, session))
    : []
  for (const member of findMembers(call, session.token)) {
    if (isTaughtElsewhere(call, member) || (deserted.length > 0 && isLearner(member))) tellGone(call, member)
  }
  for (const kind of deserted) kind.stop(call, session)
}

function tellGone(call: SessionCall, member: Member): void {
  tell(call, addressOf(member), SESSION_MESSAGE_TYPES.TEACHER_GONE, { sessionToken: member.sessionToken })
}
