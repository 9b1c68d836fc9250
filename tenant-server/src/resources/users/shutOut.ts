import { signOutEverywhere } from '../../auth/setPassword.ts'
import { findMember, findRunningOfTeacher, isLearner, type Member, type SessionCall } from '../sessions/records.ts'
import { removeMember } from '../sessions/removeMember.ts'
import { stopSession } from '../sessions/startSession.ts'

/** Ends all that a user has open: sign-ins, the sessions that they run, and their places in those of others. */
export function shutOut(call: SessionCall, userId: string): void {
  const { db, now } = call
  signOutEverywhere(db, userId)
  for (const session of findRunningOfTeacher(db, userId, now)) stopSession(call, session)
  endPlaces(call, userId)
}

/** After a new password, which has ended the sign-ins: nobody stays connected by the old one. */
export function cutOff(call: SessionCall, userId: string): void {
  call.bus.cut((who) => who.user?.id === userId)
  endLearnerPlaces(call, userId)
}

/** A learner's place in a running session outlasts the sign-in. Who came in by name, without a password, keeps it. */
export function endLearnerPlaces(call: SessionCall, userId: string): void {
  endPlaces(call, userId, (member) => isLearner(member) && member.accountId === userId)
}

/** Takes a user's places in running sessions away. Whoever signs in and joins again gets a new one. */
function endPlaces(call: SessionCall, userId: string, isMeant = (_: Member) => true): void {
  const { db, now } = call
  const places = db.all<{ token: string }>(
    'SELECT user_token AS token FROM class_session_member WHERE ? IN (account_id, student_id)',
    userId,
  )
  for (const { token } of places) {
    const member = findMember(db, token, now)
    if (member && isMeant(member)) removeMember(call, member)
  }
}
