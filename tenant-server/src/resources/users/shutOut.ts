import { signOutEverywhere } from '../../auth/setPassword.ts'
import { findMember, findRunningOfTeacher, isLearner, type Member, type SessionCall } from '../sessions/records.ts'
import { removeMember } from '../sessions/removeMember.ts'
import { stopSession } from '../sessions/startSession.ts'

/** Ends all that a user has open: sign-ins, the sessions that they run, and their places in those of others. */
export function shutOut(call: SessionCall, userId: string): void {
  const { db, now } = call
  signOutEverywhere(db, userId)
  for (const session of findRunningOfTeacher(db, userId, now)) stopSession(call, session)
  for (const place of findPlacesOf(call, userId)) removeMember(call, place)
}

/** After a new password, which has ended the sign-ins: nobody stays connected by the old one. */
export function cutOff(call: SessionCall, userId: string): void {
  call.bus.cut((who) => who.user?.id === userId)
  endLearnerPlaces(call, userId)
}

/** A learner's place in a running session outlasts the sign-in. Who came in by name, without a password, keeps it. */
function endLearnerPlaces(call: SessionCall, userId: string): void {
  for (const place of findPlacesOf(call, userId)) {
    if (!isLearner(place) || place.accountId !== userId) continue
    removeMember(call, place)
    // No teacher has removed the student, whose page takes a new place after the next sign-in.
    call.db.run('DELETE FROM class_session_member WHERE user_token = ?', place.userToken)
  }
}

function findPlacesOf({ db, now }: SessionCall, userId: string): Member[] {
  const sql = 'SELECT user_token AS token FROM class_session_member WHERE ? IN (account_id, student_id)'
  return db.all<{ token: string }>(sql, userId).flatMap(({ token }) => findMember(db, token, now) ?? [])
}
