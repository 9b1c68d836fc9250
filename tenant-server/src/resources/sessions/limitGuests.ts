import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { addressOf, CROWD, type Member, type SessionCall } from './records.ts'
import { tell } from './syncSession.ts'

/** At one device: more than a class that hands on a single tablet. */
export const MOST_GUESTS = 50

/** Places in a session, far more than a day of classes needs. Whoever joins has all of them looked through. */
const PLACES = { most: 3000, left: 2000 }
/** Milliseconds in which the page of whoever has joined begins to listen. */
const ARRIVAL = 20_000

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
    ...[device, sessionToken, MOST_GUESTS],
  )
  for (const { userToken } of earlier) closePlace(call, { sessionToken, userToken })
}

/**
 * Forgets the places of guests who are gone once a script has joined under thousands of names. Those who came last go first, so
 * that a class which was there before keeps its own, also while its phones sleep.
 */
export function forgetCrowd({ db, now, bus }: SessionCall, sessionToken: string): void {
  const sql = 'SELECT count(*) AS count FROM class_session_member WHERE session_token = ?'
  const { count } = db.one<{ count: number }>(sql, sessionToken)!
  if (count <= PLACES.most) return
  const crowd = db.all<{ userToken: string }>(
    `SELECT user_token AS userToken FROM class_session_member
     WHERE session_token = ? AND mode = 'learner' AND student_id IS NULL AND (is_removed OR devices_before >= ?)
       AND came_at <= ? ORDER BY came_at DESC`,
    ...[sessionToken, CROWD.first, now - ARRIVAL],
  )
  const gone = crowd.filter(({ userToken }) => !bus.isAttended(addressOf({ sessionToken, userToken })))
  const tokens = gone.slice(0, count - PLACES.left).map(({ userToken }) => userToken)
  db.run(
    'DELETE FROM class_session_member WHERE user_token IN (SELECT value FROM json_each(?))',
    JSON.stringify(tokens),
  )
}

/** Its name is free again, while the place stays with its device. */
export function closePlace(call: SessionCall, place: Pick<Member, 'sessionToken' | 'userToken'>): void {
  const { sessionToken, userToken } = place
  call.db.run('UPDATE class_session_member SET is_removed = 1 WHERE user_token = ?', userToken)
  tell(call, addressOf(place), SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken })
  call.bus.review(sessionToken)
}
