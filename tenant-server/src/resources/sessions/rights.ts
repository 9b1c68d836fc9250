import type { IncomingHttpHeaders } from 'node:http'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import type { User } from '../../auth/users.ts'
import { readCookies } from '../../http/cookies.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { teachesClass } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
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

/** Proves a learner to requests that can't bring a token, such as those for pictures. */
export const MEMBER_COOKIE = 'orvanta-member'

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

/** A user token proves a learner; a presenter also has to be signed in. */
export function requireMember({ db, now }: Asking, user: User | null, userToken: string): Member {
  const member = findMember(db, userToken, now)
  if (member && (isLearner(member) || member.accountId === user?.id)) return member
  throw refusal(403, wasRemoved(db, userToken) ? SESSION_REFUSALS.removed : SESSION_REFUSALS.notActive)
}

/** The learner whose cookie a request brings, as long as they are a member. */
export function findCookieMember({ db, now, headers }: Asking & { headers: IncomingHttpHeaders }): Member | undefined {
  const userToken = readCookies(headers.cookie).get(MEMBER_COOKIE)
  const member = userToken ? findMember(db, userToken, now) : undefined
  return member && isLearner(member) ? member : undefined
}
