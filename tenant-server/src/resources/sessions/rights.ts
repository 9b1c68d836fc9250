import type { IncomingHttpHeaders } from 'node:http'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import type { User } from '../../auth/users.ts'
import { hasLostUser } from '../../http/hasLostUser.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { teachesClass } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { isDeviceOf, readDevice } from './devices.ts'
import {
  findMember,
  findRunning,
  findRunningOfTeacher,
  isLearner,
  type Member,
  presentedIdOf,
  type SessionRow,
  wasRemoved,
} from './records.ts'

interface Asking {
  db: Store
  now: number
}

/** Whoever started it may, and so may every teacher of its class. */
export function mayPresent(db: Store, userId: string, { teacherId, classId }: SessionRow): boolean {
  return teacherId === userId || teachesClass(db, userId, classId)
}

/** The drive's grant for a teacher who is presenting a lesson: it stays on the board when its owner takes it back. */
export function presentedNow({ db, now, user }: Reader, { objectId }: Entry) {
  const sessions = user ? findRunningOfTeacher(db, user.id, now) : []
  const session = sessions.find((one) => presentedIdOf(one) === objectId)
  return session && { answers: session.hasAnswers === 1 }
}

/** The running session of a token, for one who may present it. */
export function requirePresented({ db, now }: Asking, user: User, sessionToken: string): SessionRow {
  const session = findRunning(db, sessionToken, now)
  if (!session || !mayPresent(db, user.id, session)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return session
}

/** Whom a request or a connection to the event bus has proved. */
interface Proof {
  user?: User | null
  device?: string
}

/** Whether it is the member who asks: everybody by the sign-in, and a learner also by the device, unless a classmate has signed in there. */
export function isOwnPlace(db: Store, member: Member, { user, device }: Proof): boolean {
  const ownerId = isLearner(member) ? member.studentId : member.accountId
  if (user && user.id === ownerId) return true
  return isLearner(member) && !(user && member.accountId) && isDeviceOf(db, member, device)
}

interface Sender extends Asking {
  user: User | null
  headers: IncomingHttpHeaders
}

/** The member that a user token names, if it is they who ask. */
export function requireMember({ db, now, user, headers }: Sender, userToken: string): Member {
  const member = findMember(db, userToken, now)
  if (member && isOwnPlace(db, member, { user, device: readDevice(headers) })) return member
  // Signing in again, a teacher goes on with the class.
  if (member && !isLearner(member) && hasLostUser({ user, headers })) throw refusal(401, MESSAGE_KEYS.sessionInvalid)
  if (!member || !isLearner(member))
    throw refusal(403, wasRemoved(db, userToken) ? SESSION_REFUSALS.removed : SESSION_REFUSALS.notActive)
  // Signing in again gives a student the place back. A guest's has gone to another device.
  throw member.accountId && !user ? refusal(401, MESSAGE_KEYS.sessionInvalid) : refusal(403, SESSION_REFUSALS.removed)
}
