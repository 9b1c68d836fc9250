import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { newSecret } from '../../auth/secrets.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import {
  addMember,
  findGroupIds,
  findMembers,
  findRunning,
  findRunningByCode,
  type Member,
  type SessionRow,
  setPresence,
  teaches,
} from './records.ts'

/** A code has so few characters that somebody could try them all; a class behind one address mistypes some. */
const TRIES = 50

interface Joining {
  userName: string
  sessionCode: string
  mode?: string
  deviceName?: string
  deviceType?: string
  sourceSystemUserId?: string
}

/** Lets somebody into the running session of a code: learners as guests or signed in, and the class's teachers. */
export function joinSession(call: Call, user: User | null, joining: Joining) {
  const { db, now } = call
  const { userName, deviceName = '', deviceType = '', mode = deviceType || 'learner' } = joining
  const session = findByCode(call, joining.sessionCode)
  const isLearner = mode === 'learner'
  if (!isLearner && !(user && teaches(db, user.id, session))) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const studentId = isLearner ? readStudent(db, user, joining.sourceSystemUserId) : null
  const member: Member = {
    userToken: newSecret(),
    sessionToken: session.token,
    mode,
    userName,
    deviceName,
    deviceType,
    accountId: user?.id ?? null,
    studentId,
  }
  if (isLearner) clearPlace(call, member)
  addMember(db, member)
  return toJoinResult(db, member, now)
}

/** What a page needs to take part. */
export function toJoinResult(db: Store, { sessionToken, userToken, studentId }: Member, now: number) {
  const { classId, className, rosterTypeId } = findRunning(db, sessionToken, now)!
  return {
    sessionToken,
    userToken,
    userGroups: findGroupIds(db, classId, studentId),
    section: { id: classId, title: className, rosterType: rosterTypeId },
    sourceSystem: 'Orvanta',
  }
}

function findByCode({ db, now, tries, address }: Call, code: string): SessionRow {
  const name = `session code ${address}`
  if (!tries.begin(name, TRIES, now)) throw refusal(403, 'error.sessionCode.notActive')
  const session = findRunningByCode(db, code.trim(), now)
  if (!session) throw refusal(403, 'error.sessionCode.notActive')
  tries.takeBack(name)
  return session
}

/** The classmate who joins. Whoever could sign in has to: a guest may only be somebody who has no password. */
function readStudent(db: Store, user: User | null, claimed: string | undefined): string | null {
  if (user) return user.type === 'STUDENT' ? user.id : null
  const found = db.one<{ id: string; locked: number }>(
    "SELECT id, password IS NOT NULL AS locked FROM account WHERE id = ? AND type = 'STUDENT'",
    claimed ?? '',
  )
  if (found?.locked) throw refusal(403, 'error.class.requires.authentication')
  return found?.id ?? null
}

/** Two learners can't have one name at the same time; one who comes anew takes the place of the own earlier visit. */
function clearPlace({ db, now, bus }: Call, { sessionToken, userName, accountId }: Member): void {
  const name = userName.trim().toLowerCase()
  for (const other of findMembers(db, sessionToken, now)) {
    if (other.mode !== 'learner' || other.userName.trim().toLowerCase() !== name) continue
    const isSame = accountId !== null && accountId === other.accountId
    if (!isSame && bus.isHeard(`${sessionToken}.user.${other.userToken}`)) {
      throw refusal(409, 'username.already.inuse')
    }
    setPresence(db, other.userToken, 'away')
  }
}
