import { MESSAGE_KEYS } from '../../contract/paths.ts'
import { refusal } from '../http/refusal.ts'
import type { Call } from '../http/resource.ts'
import { workAs } from '../work/workingFor.ts'
import { nameBrowser } from './browsers.ts'
import { grantDeviceToken } from './deviceTokens.ts'
import { hashSecret } from './secrets.ts'
import { endSession, openSession, SESSION_COOKIE, type Session } from './sessions.ts'
import type { User } from './users.ts'

/** What the caller of a sign-in tells beside its proof. */
export interface Entrance {
  /** The entrance for staff is closed to students. */
  role?: string
  deviceId?: string
  /** The token that the device has already. */
  deviceAccessToken?: string
}

/** Signs in a user who has proved who they are, and gives what the device keeps of it. */
export function enter(call: Call & { session: Session | null }, user: User, entrance: Entrance) {
  const { db, now, newId, session, setCookie } = call
  if (!user.isActive) throw refusal(401, MESSAGE_KEYS.accountInactive)
  if (entrance.role === 'STAFF' && user.type !== 'STAFF') throw refusal(403, MESSAGE_KEYS.wrongRole)
  // The user's own pages go on, and signing out ends them all. Somebody else's end. The cookie, which lets in as this user
  // already, stays: a new one would shut out what their other windows are just asking.
  const own = session?.user.id === user.id ? session : undefined
  if (session && !own) endSession(call, session.id)
  const opened = { id: own?.id ?? newId(), user, browser: hashSecret(nameBrowser(call)) }
  setCookie(
    SESSION_COOKIE,
    workAs(user, () => openSession(db, opened, now, own?.token)),
  )
  // The session is there, but all it can do is accept the terms.
  if (!user.termsAccepted) throw refusal(403, MESSAGE_KEYS.termsNotAccepted)
  return { code: 'success.user.login', ...workAs(user, () => deviceRecord(call, user, entrance)) }
}

/** Signs the caller's browser out. */
export function leave(call: Call & { session: Session | null }): void {
  if (call.session) endSession(call, call.session.id)
  call.setCookie(SESSION_COOKIE, '', { maxAge: 0 })
}

/** What a device keeps to sign in later without the password; one that came with a token keeps that. */
export function deviceRecord({ db, now }: Call, { id, login }: User, { deviceId, deviceAccessToken }: Entrance) {
  if (!deviceId) return { userLoginId: login }
  return {
    userLoginId: login,
    deviceId,
    deviceAccessToken: deviceAccessToken || grantDeviceToken(db, id, deviceId, now),
  }
}
