import type { Session } from '../../auth/sessions.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import {
  addressOf,
  findAllRunning,
  findMembers,
  findRunning,
  findRunningOfClass,
  findRunningOfTeacher,
  isLearner,
  renewDay,
  type SessionCall,
  type SessionRow,
} from './records.ts'
import { stopSession } from './stopSession.ts'

/*
 * Each teacher of a class has a session of their own with it, at one browser: that of the board in the classroom, or of the
 * teacher's laptop. It is taught until its teacher has left there. One that is left ends once a colleague has taught the class
 * later, and its learners go on with them.
 */

/** A teacher who is away for no longer has lost the network, or starts the board again. */
export const SHORT_ABSENCE = 5 * 60_000

type Browser = Session['browser'] | undefined

/** Milliseconds for which a poll goes on without any page of its teacher. A laptop also sleeps while a class draws. */
const LONGEST_LEFT_POLL = 2 * 60 * 60_000

const presentersOf = ({ token }: Pick<SessionRow, 'token'>) => `${token}.presenter`

/** A session that was begun before browsers were noted is taught wherever its teacher is. */
const isTaughtAt = ({ browser }: SessionRow, other: Browser) => browser === null || browser === other

/** A page is open on it where it is taught. */
export function isTaught({ bus }: SessionCall, session: SessionRow): boolean {
  return bus.isHeardBy(presentersOf(session), (who) => isTaughtAt(session, who.browser))
}

/** In this browser, a teacher presents something to the class, has started an activity or sent a card. */
export function noteTaught(call: SessionCall, token: string, browser: Browser): void {
  const session = findRunning(call.db, token, call.now)
  if (session) settle(call, session, browser, call.now)
}

/** Connecting the class teaches it, unless somebody has learners there already, or the same teacher does so elsewhere. */
export function noteConnected(call: SessionCall, session: SessionRow, browser: Browser): void {
  if (!isTaughtAt(session, browser) && isTaught(call, session)) return
  const elsewhere = findColleagues(call, session).filter((one) => one.browser !== browser)
  const isOnlyLook = [session, ...elsewhere].some((one) => isTaught(call, one) && hasLearners(call, one))
  settle(call, session, browser, isOnlyLook ? session.taughtAt : call.now)
}

/** A teacher's page has opened: she is back where she teaches, or takes the class up where a colleague has taught it. */
export function notePageCame(call: SessionCall, token: string, browser: Browser): void {
  const session = findRunning(call.db, token, call.now)
  if (!session) return
  const isAfterColleague = findColleagues(call, session).some((one) => browser && one.browser === browser)
  if (isAfterColleague) settle(call, session, browser, call.now)
  else if (isTaughtAt(session, browser)) {
    if (hasLeft(call, session)) renewDay(call.db, token, call.now)
    noteAbsence(call, session, 0)
    // A colleague's learners may have waited for this page.
    for (const other of findColleagues(call, session)) endLeft(call, other)
  }
}

export function notePageLeft(call: SessionCall, token: string): void {
  const session = findRunning(call.db, token, call.now)
  if (session && !session.leftAt && !isTaught(call, session)) noteAbsence(call, session, call.now)
}

/** Who signs out where the class is taught isn't awaited, whatever the same teacher has open elsewhere. */
export function noteSignedOut(call: SessionCall, { user, browser }: Pick<Session, 'user' | 'browser'>): void {
  for (const session of findRunningOfTeacher(call.db, user.id, call.now))
    if (isTaughtAt(session, browser)) leave(call, session)
}

/** The server calls it every minute. Whoever left while it was down was never noted. */
export function endAbsences(call: SessionCall): void {
  for (const session of findAllRunning(call.db, call.now)) {
    if (session.leftAt) {
      endLeft(call, session)
      endLeftPoll(call, session)
    } else if (!isTaught(call, session)) noteAbsence(call, session, call.now)
  }
}

/** Whether a colleague is there who has taught the class later. */
export function isTaughtOn(call: SessionCall, session: SessionRow): boolean {
  return findColleagues(call, session).some((one) => one.taughtAt > session.taughtAt && isTaught(call, one))
}

/** The running sessions that other teachers have with the same class; the one in which it was taught last comes first. */
export function findColleagues({ db, now }: SessionCall, { classId, token }: SessionRow): SessionRow[] {
  const running = classId ? findRunningOfClass(db, classId, now) : []
  return running.filter((one) => one.token !== token).sort((a, b) => b.taughtAt - a.taughtAt)
}

function hasLeft({ now }: SessionCall, { leftAt }: SessionRow): boolean {
  return leftAt > 0 && leftAt <= now - SHORT_ABSENCE
}

function settle(call: SessionCall, session: SessionRow, browser: Browser, taughtAt: number): void {
  const sql = 'UPDATE class_session SET browser = ?, taught_at = ?, left_at = 0 WHERE token = ?'
  call.db.run(sql, browser ?? null, taughtAt, session.token)
  renewDay(call.db, session.token, call.now)
  // A browser holds one sign-in, so whoever taught the class here before has gone, even without a word.
  for (const other of findColleagues(call, session)) {
    if (browser && other.browser === browser) leave(call, other)
    else endLeft(call, other)
  }
}

function noteAbsence({ db }: SessionCall, { token }: SessionRow, leftAt: number): void {
  db.run('UPDATE class_session SET left_at = ? WHERE token = ?', leftAt, token)
}

function leave(call: SessionCall, session: SessionRow): void {
  const leftAt = call.now - SHORT_ABSENCE
  noteAbsence(call, session, leftAt)
  endLeft(call, { ...session, leftAt })
}

/** A running test goes on without its teacher. */
function endLeft(call: SessionCall, session: SessionRow): void {
  const goesOn = ACTIVITY_KINDS.some((kind) => kind.keeps && kind.describe?.(call, session))
  if (hasLeft(call, session) && !goesOn && isTaughtOn(call, session)) stopSession(call, session, { isTaughtOn: true })
}

/** Nobody would learn that a later answer has taken the place of an earlier one. */
function endLeftPoll(call: SessionCall, session: SessionRow): void {
  if (session.leftAt > call.now - LONGEST_LEFT_POLL || call.bus.isHeard(presentersOf(session))) return
  for (const kind of ACTIVITY_KINDS) if (!kind.keeps) kind.stop(call, session)
}

export function hasLearners(call: SessionCall, session: SessionRow): boolean {
  return findMembers(call, session.token).some((one) => isLearner(one) && call.bus.isHeard(addressOf(one)))
}
