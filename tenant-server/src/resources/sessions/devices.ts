import type { IncomingHttpHeaders } from 'node:http'
import { BROWSER_COOKIE, nameBrowser } from '../../auth/browsers.ts'
import { hashSecret } from '../../auth/secrets.ts'
import { readCookies } from '../../http/cookies.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { asSchool } from '../../work/workingFor.ts'
import { addressOf, findMember, type Member, type SessionCall } from './records.ts'

/*
 * A device is known by its browser's own secret, of which only the hash is stored. A user token merely names a place, as
 * teachers and records know it; the device that took the place proves its learner.
 */

interface Asking {
  db: Store
  now: number
  headers?: IncomingHttpHeaders
}

/** The hash of the sender's secret. */
export function readDevice(headers: IncomingHttpHeaders | undefined): string | undefined {
  const secret = readCookies(headers?.cookie).get(BROWSER_COOKIE)
  return secret ? hashSecret(secret) : undefined
}

/** The sender's device, which gets its secret now if it has none. It needs one before it first joins: an answer may be lost. */
export function knowDevice(call: Pick<Call, 'headers' | 'setCookie'>): string {
  return hashSecret(nameBrowser(call))
}

/** From now on the device speaks for the member. Of several that it speaks for, this is its latest. */
export function giveToDevice(db: Store, userToken: string, device: string, accountId: string | null): void {
  const known = db.one<{ accountId: string | null }>(
    'SELECT account_id AS accountId FROM class_session_device WHERE user_token = ? AND device = ?',
    userToken,
    device,
  )
  const sql = 'INSERT OR REPLACE INTO class_session_device (user_token, device, account_id) VALUES (?, ?, ?)'
  const give = () => db.run(sql, userToken, device, accountId ?? known?.accountId ?? null)
  // A phone loads its page again whenever it was locked.
  if (known) asSchool(give)
  else give()
}

export function isDeviceOf(db: Store, { userToken }: Pick<Member, 'userToken'>, device: string | undefined): boolean {
  const sql = 'SELECT 1 FROM class_session_device WHERE user_token = ? AND device = ?'
  return device !== undefined && db.one(sql, userToken, device) !== undefined
}

/**
 * Whether a guest's place is with a device. One that was chosen from the class's list is free again once its learner has
 * left: it may have been the wrong name, and its owner has no other.
 */
export function isAtDevice(db: Store, { userToken, studentId }: Member): boolean {
  const sql = 'SELECT 1 FROM class_session_device WHERE user_token = ? AND NOT (has_left AND ?)'
  return db.one(sql, userToken, studentId ? 1 : 0) !== undefined
}

/** A learner has left the place or the session, so that the next one at this device gets nothing of theirs. */
export function leaveDevice(db: Store, device: string | undefined, left: string): void {
  const sql = `UPDATE class_session_device SET has_left = 1
    WHERE device = ? AND user_token IN (SELECT user_token FROM class_session_member WHERE ? IN (user_token, session_token))`
  asSchool(() => db.run(sql, device ?? null, left))
}

/** Whoever was at the sender's device before in that session has left it, unless they go on in a tab of their own. */
export function leaveClosedPlaces(call: SessionCall & Pick<Call, 'headers'>, sessionToken: string): void {
  for (const member of findDeviceMembers(call))
    if (member.sessionToken === sessionToken && !call.bus.isHeard(addressOf(member)))
      leaveDevice(call.db, readDevice(call.headers), member.userToken)
}

/** Once its user has signed out, a device no longer speaks for them: the next child at a shared tablet may find its page. */
export function forgetUser({ db, user, headers }: Pick<Call, 'db' | 'user' | 'headers'>): void {
  const sql = 'DELETE FROM class_session_device WHERE device = ? AND account_id = ?'
  db.run(sql, readDevice(headers) ?? null, user?.id ?? null)
}

/** No device speaks for the member any more. */
export function takeFromDevices(db: Store, { userToken }: Member): void {
  db.run('DELETE FROM class_session_device WHERE user_token = ?', userToken)
}

/** For whom the sender's device speaks in running sessions, the latest first. */
export function findDeviceMembers({ db, now, headers }: Asking): Member[] {
  const device = readDevice(headers)
  if (!device) return []
  const sql = 'SELECT user_token FROM class_session_device WHERE device = ? AND NOT has_left ORDER BY id DESC'
  return db.values<string>(sql, device).flatMap((token) => findMember(db, token, now) ?? [])
}

/** The latest session in which the sender's device has a place, or had one until now: last drawings arrive once a class is over. */
export function findPlace({ db, headers }: Pick<Asking, 'db' | 'headers'>): string | undefined {
  const sql = `SELECT session_token FROM class_session_device JOIN class_session_member USING (user_token)
    WHERE device = ? ORDER BY id DESC LIMIT 1`
  return db.value<string>(sql, readDevice(headers) ?? null)
}

/** Proves a device to the event bus, whose connections bring no cookie. */
export function deviceToken(device: string): string {
  return hashSecret(`collaboration ${device}`)
}

/** The member's device that a token proves. */
export function findDevice(db: Store, { userToken }: Member, token: string): string | undefined {
  const devices = db.values<string>('SELECT device FROM class_session_device WHERE user_token = ?', userToken)
  return devices.find((device) => deviceToken(device) === token)
}
