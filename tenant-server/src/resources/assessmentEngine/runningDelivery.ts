/*
 * Finds the assessment delivery that is bound to a session and still running, and moves it through
 * started, paused and ended. The lookups read the delivery row afresh on each call and keep
 * nothing in memory. A change is written to that row first, and the session is told afterwards, so
 * whoever reacts to the message finds the new state stored. Stopping goes through one path,
 * whether a session asks for it or the clock has run out.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { SESSION_MESSAGE_TYPES, type SessionMessageType } from '../../../contract/sessions.ts'
import { isLearner, learnerIdOf, type Member, type SessionCall, type SessionRow } from '../sessions/records.ts'
import { setPaused, syncSession, tell } from '../sessions/syncSession.ts'
import { type Delivery, enrolClass, findStudent, selectDeliveries } from './records.ts'

/**
 * In milliseconds: 24 × 60 × 60,000 = 86,400,000, a day. endOverdue measures it from delivered_at.
 */
const PREVIEW_LIFE = 24 * 60 * 60_000

function findRunningDelivery({ db }: SessionCall, sessionToken: string): Delivery | undefined {
  // A paused delivery counts as running too; only 'ENDED' rules one out.
  return selectDeliveries(db, "session_token = ? AND status <> 'ENDED'", sessionToken)[0]
}

/** The session's running assessment, and the member's own place in it. */
export function findDeliveryStatus(call: SessionCall, member: Member) {
  const delivery = findRunningDelivery(call, member.sessionToken)
  if (!delivery) return undefined
  // A presenter has no student row, so both student fields stay undefined, as they do for a
  // learner who isn't enrolled.
  const student = isLearner(member) ? findStudent(call.db, delivery.token, learnerIdOf(member)) : undefined
  return {
    userAssessmentStateDTO: {
      assessmentId: delivery.assessmentId,
      assessmentToken: delivery.token,
      assessmentTokenStatus: delivery.status,
      studentAssessmentToken: student?.token,
      studentAssessmentTokenStatus: student?.status,
    },
  }
}

/** Until the assessment ends, or the member has finished it. */
export function isBeingTested(call: SessionCall, member: Member): boolean {
  const status = findDeliveryStatus(call, member)?.userAssessmentStateDTO
  // A member without a student row counts as being tested as well, because undefined isn't
  // 'ENDED'.
  return status !== undefined && status.studentAssessmentTokenStatus !== 'ENDED'
}

export function hasBegunTest(call: SessionCall, member: Member): boolean {
  // The row alone decides, whatever its status: a learner whose row is still 'CREATED' counts.
  return findDeliveryStatus(call, member)?.userAssessmentStateDTO.studentAssessmentToken !== undefined
}

export function describeDelivery(call: SessionCall, session: SessionRow) {
  const delivery = findRunningDelivery(call, session.token)
  if (!delivery) return undefined
  const { assessmentId, title, token, lessonId } = delivery
  return { assessmentId, assessmentName: title, assessmentToken: token, isLBA: lessonId !== null }
}

export function countLessonDeliveries({ db }: SessionCall, lessonId: string, classId: string): number {
  return selectDeliveries(db, 'class_id = ? AND lesson_id = ?', classId, lessonId).length
}

/** Follows a pause that a presenter has told the session. */
export function followSessionPause(call: SessionCall, session: SessionRow, isPaused: boolean): void {
  const delivery = findRunningDelivery(call, session.token)
  // Moves the clock and nothing else. The session already knows of the pause, so telling it again,
  // as pauseDelivery does, would repeat the message.
  if (delivery) haltClock(call, delivery, isPaused)
}

export function stopSessionDelivery(call: SessionCall, session: SessionRow): void {
  const delivery = findRunningDelivery(call, session.token)
  if (delivery) stopDelivery(call, delivery)
}

export function pauseDelivery(call: SessionCall, delivery: Delivery, isPaused: boolean, since: number): void {
  const { sessionToken, token: assessmentToken } = delivery
  // `since` replaces the time for the clock alone; the messages below go out with the call's own
  // time.
  haltClock({ ...call, now: since }, delivery, isPaused)
  if (!sessionToken) return
  const type = isPaused ? SESSION_MESSAGE_TYPES.SESSION_PAUSE : SESSION_MESSAGE_TYPES.SESSION_RESUME
  const questionSetMode = CONSTANTS.QUESTION_SET_MODE.ASSESSMENT
  setPaused(call, sessionToken, isPaused)
  tell(call, sessionToken, type, { sessionToken, assessmentToken, questionSetMode })
}

/**
 * The status in each WHERE makes a repeated call harmless: a second pause would otherwise
 * overwrite paused_at, and the time paused so far would be lost to the students.
 */
function haltClock({ db, now }: SessionCall, { token }: Delivery, isPaused: boolean): void {
  // max() keeps a `since` that lies too far back from starting the pause before the delivery or
  // its last resumption, which would give time back twice.
  const paused = `UPDATE delivery SET status = 'PAUSED', paused_at = max(?, delivered_at, resumed_at)
    WHERE status = 'STARTED' AND token = ?`
  // The deadline moves by the length of the pause: due at 100,000, paused at 40,000 and resumed at
  // 55,000 gives 115,000, so 60,000 are left as before. SQL reads the old paused_at here although
  // the same statement clears it. A delivery without a deadline keeps NULL.
  const resumed = `UPDATE delivery SET status = 'STARTED', deadline = deadline + ? - paused_at, paused_at = NULL,
    resumed_at = ? WHERE status = 'PAUSED' AND token = ?`
  if (isPaused) db.run(paused, now, token)
  else db.run(resumed, now, now, token)
}

/** Ends a delivery, tells its session and lifts the pause. One that has ended stays as it is. */
export function stopDelivery(call: SessionCall, delivery: Delivery): void {
  const { db, now } = call
  const { token: assessmentToken, sessionToken, status, deadline } = delivery
  if (status === 'ENDED') return
  // While paused the clock stands, so a stop then never counts as time running out. If time is up,
  // the end is the deadline and not the moment it was noticed: due at 10,000 and stopped at 10,700
  // is stored as 10,000.
  const timeIsUp = status === 'STARTED' && deadline !== null && deadline <= now
  db.run(
    "UPDATE delivery SET status = 'ENDED', ended_at = ? WHERE token = ?",
    timeIsUp ? deadline : now,
    assessmentToken,
  )
  if (delivery.kind === 'LIVE') enrolClass(db, delivery)
  if (!sessionToken) return
  tell(call, sessionToken, SESSION_MESSAGE_TYPES.ASSESSMENT_STOP, { assessmentToken, sessionToken, timeIsUp })
  setPaused(call, sessionToken, false)
  syncSession(call, sessionToken)
}

/** What time alone does. The server calls it every second. */
export function endOverdue(call: SessionCall): void {
  // Deliveries without a deadline are never picked, since NULL <= ? isn't true in SQL, and paused
  // ones are left out by their status. Previews go by age alone, whatever their status.
  const { db, now } = call
  for (const delivery of selectDeliveries(db, "status = 'STARTED' AND deadline <= ?", now)) stopDelivery(call, delivery)
  for (const { token } of selectDeliveries(db, "kind = 'PREVIEW' AND delivered_at < ?", now - PREVIEW_LIFE))
    db.run('DELETE FROM delivery WHERE token = ?', token)
}

/** What a student does is told to presenters alone. */
export function tellPresenters(call: SessionCall, delivery: Delivery, type: SessionMessageType, data: object): void {
  const { sessionToken, token: assessmentToken } = delivery
  // The delivery's own token comes last, so `data` can't replace it. Without a session there is
  // nobody to tell.
  if (sessionToken) tell(call, `${sessionToken}.presenter.assessmentResults`, type, { ...data, assessmentToken })
}
