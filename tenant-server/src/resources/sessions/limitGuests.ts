import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { addressOf, type Member, MOST_GUESTS, type SessionCall } from './records.ts'
import { tell } from './syncSession.ts'

/** At one device: more than a class that hands on a single tablet. */
const MOST_AT_DEVICE = 50

/**
 * Closes the places of all but a device's latest guests, so that it can't fill the class's list. Others may then take these
 * names, but what was done under them waits here for whoever comes back.
 */
export function limitGuests(call: SessionCall, device: string, sessionToken: string): void {
  const { db } = call
  const earlier = db.all<{ userToken: string }>(
    `SELECT user_token AS userToken FROM class_session_device JOIN class_session_member USING (user_token)
     WHERE device = ? AND session_token = ? AND class_session_member.account_id IS NULL AND NOT is_removed
     ORDER BY class_session_device.id DESC LIMIT -1 OFFSET ?`,
    ...[device, sessionToken, MOST_AT_DEVICE],
  )
  for (const { userToken } of earlier) closePlace(call, { sessionToken, userToken })
}

/** Whether a session has room for one more guest. */
export function hasRoomForGuest({ db }: Pick<SessionCall, 'db'>, sessionToken: string): boolean {
  const sql = `SELECT count(*) AS count FROM class_session_member
    WHERE session_token = ? AND mode = 'learner' AND student_id IS NULL AND NOT is_removed`
  return db.one<{ count: number }>(sql, sessionToken)!.count < MOST_GUESTS
}

/** Its name is free again, while the place stays with its device. */
export function closePlace(call: SessionCall, place: Pick<Member, 'sessionToken' | 'userToken'>): void {
  const { sessionToken, userToken } = place
  call.db.run('UPDATE class_session_member SET is_removed = 1 WHERE user_token = ?', userToken)
  tell(call, addressOf(place), SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken })
  call.bus.review(sessionToken)
}
