import { signOutEverywhere } from '../../auth/setPassword.ts'
import { findMember, findRunningOfTeacher, type Member, type SessionCall } from '../sessions/records.ts'
import { removeMember } from '../sessions/removeMember.ts'
import { stopSession } from '../sessions/stopSession.ts'

/** Ends all that a user has open: sign-ins, the sessions that they run, and their places in those of others. */
export function shutOut(call: SessionCall, userId: string): void {
  const { db, now } = call
  signOutEverywhere(db, userId)
  for (const session of findRunningOfTeacher(db, userId, now)) stopSession(call, session)
  for (const place of findPlacesOf(call, userId)) removeMember(call, place)
}

/**
 * After a new password, which has ended the sign-ins: nobody stays connected by the old one, nor keeps the student's place
 * in a session that was taken with it. Who came in there by name, without a password, goes on.
 */
export function cutOff({ db, bus }: SessionCall, userId: string): void {
  const ended = db.all<{ userToken: string; device: string }>(
    'DELETE FROM class_session_device WHERE account_id = ? RETURNING user_token AS userToken, device',
    userId,
  )
  bus.cut(
    (who) =>
      who.user?.id === userId ||
      ended.some(({ userToken, device }) => who.device === device && who.userTokens.has(userToken)),
  )
}

function findPlacesOf({ db, now }: SessionCall, userId: string): Member[] {
  const sql = 'SELECT user_token FROM class_session_member WHERE ? IN (account_id, student_id)'
  return db.values<string>(sql, userId).flatMap((token) => findMember(db, token, now) ?? [])
}
