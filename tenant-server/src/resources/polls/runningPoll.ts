/*
 * Follows a session's poll while it runs: tells members who join late about it, pauses and stops
 * it, and works out who stayed silent. Most functions begin with findOpenPoll, which takes the
 * session's tracker id and finds nothing once the poll is stopped or its session has run out of
 * time. The names of silent users are kept with the poll when it stops, and answers that still
 * arrive afterwards are taken out again on reading.
 */
import { PRESENTER_VERSION } from '../../../contract/polls.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { packText } from '../../codec/packText.ts'
import {
  findMembers,
  findRunning,
  isAway,
  isLearner,
  type Member,
  ON_ITS_WAY,
  type SessionCall,
  type SessionRow,
} from '../sessions/records.ts'
import { setPaused, tell } from '../sessions/syncSession.ts'
import { countAnswers, findOpenPoll, findResponders, type PollRow, type Silent } from './records.ts'

/** What a member who comes later has to know in order to fetch the running poll. */
export function findPollStatus(call: SessionCall, { sessionToken }: Member) {
  const poll = findOpenPoll(call, findRunning(call.db, sessionToken, call.now)?.trackerId)
  if (!poll) return undefined
  const { id, lessonId, status } = poll
  const known = { id, lessonId, status, isPaused: status === 'PAUSED', presenterVersion: PRESENTER_VERSION }
  return { compressedPollData: packText(JSON.stringify(known)) }
}

/**
 * False both when no poll runs and when the member has yet to answer the running one.
 */
export function hasAnsweredPoll(call: SessionCall, { sessionToken, userToken }: Member): boolean {
  const poll = findOpenPoll(call, findRunning(call.db, sessionToken, call.now)?.trackerId)
  return poll !== undefined && countAnswers(call.db, poll.id, userToken) > 0
}

export function describePoll(call: SessionCall, { trackerId }: SessionRow) {
  return findOpenPoll(call, trackerId) && { isPolling: true }
}

export function pausePoll({ db }: SessionCall, { trackerId }: SessionRow, isPaused: boolean): void {
  const status = isPaused ? 'PAUSED' : 'RESUMED'
  // A stopped poll can't be reopened this way, and one that already has the wanted status isn't
  // written again. Lifting a pause that never was still turns 'STARTED' into 'RESUMED'.
  db.run("UPDATE poll SET status = ? WHERE tracker_id = ? AND status NOT IN ('STOPPED', ?)", status, trackerId, status)
}

/** Stops the session's poll, if one runs, and lifts the pause. */
export function stopPoll(call: SessionCall, { token, trackerId }: Pick<SessionRow, 'token' | 'trackerId'>): void {
  const poll = findOpenPoll(call, trackerId)
  if (!poll) return
  // The row was read while the poll was open, so the silent users come from the members present
  // now, not from the stored list.
  noteSilence(call, poll, findSilentUsers(call, poll))
  call.db.run("UPDATE poll SET status = 'STOPPED', stopped_at = ? WHERE id = ?", call.now, poll.id)
  tell(call, token, SESSION_MESSAGE_TYPES.POLL_STOP, { id: poll.id, sessionToken: token })
  setPaused(call, token, false)
}

/** Whether one has stopped so lately that it still takes what was submitted before. */
export function awaitsPollAnswers({ db, now }: SessionCall, { trackerId }: SessionRow): boolean {
  // A running poll has null in stopped_at, which no comparison matches, so only stopped ones
  // count.
  return db.one('SELECT 1 FROM poll WHERE tracker_id = ? AND stopped_at > ?', trackerId, now - ON_ITS_WAY) !== undefined
}

/** Who hasn't answered: of those who are there now, or who were when the poll stopped. */
export function findSilentUsers(call: SessionCall, poll: PollRow): Silent[] {
  // The stored list is filtered again, since an answer may have come after it was written.
  if (poll.status === 'STOPPED' || !poll.sessionToken) return withoutResponders(call, poll, poll.unresponded)
  const there = findMembers(call, poll.sessionToken).filter((one) => isLearner(one) && !isAway(call, one))
  return withoutResponders(call, poll, there)
}

/** Adds to those who didn't answer. */
export function noteSilence(call: SessionCall, poll: PollRow, users: readonly Silent[]): void {
  // The result replaces the stored list, so the poll passed in must be freshly read or names added
  // since are lost.
  const silent = withoutResponders(call, poll, [...poll.unresponded, ...users])
  call.db.run('UPDATE poll SET unresponded = ? WHERE id = ?', JSON.stringify(silent), poll.id)
}

function withoutResponders({ db }: SessionCall, poll: PollRow, users: readonly Silent[]): Silent[] {
  const responders = findResponders(db, poll.id)
  // Keyed by token, a user listed twice stays once, with the later entry's name. Picking three
  // fields keeps the rest of a member's record out of the stored JSON.
  const byToken = new Map(
    users.map(({ userToken, userName, studentId }) => [userToken, { userToken, userName, studentId }]),
  )
  return [...byToken.values()].filter(({ userToken }) => !responders.has(userToken))
}
