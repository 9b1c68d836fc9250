import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type JoinResult, LONGEST_LEARNER_NAME, SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { newSecret } from '../../auth/secrets.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { findClassByCode, findStudents } from '../classes/records.ts'
import { attendsClass, takesNewcomers } from '../classes/rights.ts'
import { addToClass } from '../classes/students.ts'
import { tellRoster } from '../classes/tellRoster.ts'
import { findClaimable } from './classLists.ts'
import {
  addressOf,
  findGroupIds,
  findPlaces,
  findRunning,
  findRunningByCode,
  isLearner,
  LONGEST_SESSION,
  type Member,
  type SessionRow,
  saveMember,
} from './records.ts'
import { MEMBER_COOKIE, mayPresent } from './rights.ts'

interface Joining {
  userName: string
  sessionCode: string
  mode?: string
  deviceName?: string
  deviceType?: string
  sourceSystemUserId?: string
}

type Identity = Pick<Member, 'userName' | 'accountId' | 'studentId'>

/**
 * Lets somebody into the running session of a code: learners as guests or signed in, and the class's teachers. Whoever
 * has been there before gets the same place again, and so counts once.
 */
export function joinSession(call: Call, user: User | null, joining: Joining): JoinResult {
  const { db, now } = call
  const { deviceName = '', deviceType = '', mode = deviceType || 'learner' } = joining
  const session = findByCode(call, joining.sessionCode)
  const member = db.together(() => {
    const others = findPlaces(db, session.token, now).filter((other) => other.mode === mode)
    const identity = isLearner({ mode })
      ? readLearner(call, session, user, joining)
      : readPresenter(db, session, user, joining)
    const earlier = isLearner({ mode })
      ? findOwnPlace(call, others, identity)
      : others.find((other) => other.accountId === identity.accountId && other.deviceName === deviceName)
    const userToken = earlier?.userToken ?? newSecret()
    const joined = { ...identity, userToken, sessionToken: session.token, mode, deviceName, deviceType }
    saveMember(db, joined)
    return joined
  })
  return welcome(call, member)
}

/** Hands a member what its page needs to take part. */
export function welcome({ db, now, setCookie }: Call, member: Member): JoinResult {
  const { sessionToken, userToken, userName, mode, studentId } = member
  const { code, classId, className, rosterTypeId, lessonName } = findRunning(db, sessionToken, now)!
  if (isLearner(member)) setCookie(MEMBER_COOKIE, userToken, { maxAge: LONGEST_SESSION / 1000 })
  return {
    sessionToken,
    sessionCode: code,
    userToken,
    userName,
    mode,
    userGroups: findGroupIds(db, classId, studentId),
    section: { id: classId, title: className, rosterType: rosterTypeId },
    lessonName: lessonName ?? undefined,
    sourceSystem: PROTOCOL.SOURCE.orvanta,
  }
}

export const SESSION_CODE = 'session code'

export function findByCode(call: Call, code: string): SessionRow {
  // A code has so few characters that somebody could try them all.
  const guesses = Guesses.at(call, SESSION_CODE)
  if (guesses.areUsedUp) throw refusal(403, 'error.too.many.tries')
  const session = findRunningByCode(call.db, code.trim(), call.now)
  if (session) return session
  guesses.countFailure()
  throw refusal(403, SESSION_REFUSALS.notActive)
}

function readPresenter(db: Store, session: SessionRow, user: User | null, { userName }: Joining): Identity {
  if (!user || !mayPresent(db, user.id, session)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return { userName, accountId: user.id, studentId: null }
}

/** Who joins: a signed-in student, a guest as one of the listed classmates, or without a class anybody. */
function readLearner(call: Call, session: SessionRow, user: User | null, joining: Joining): Identity {
  const { db } = call
  if (user?.type === 'STUDENT') {
    admit(call, session, user.id)
    const classmate = session.classId && findStudents(db, session.classId).find(({ id }) => id === user.id)
    const userName = formatUserFullname(classmate || user) || user.login
    return { userName, accountId: user.id, studentId: user.id }
  }
  if (session.classId) {
    const classmate = findClaimable(db, session.classId).find(({ id }) => id === joining.sourceSystemUserId)
    if (!classmate) throw refusal(403, SESSION_REFUSALS.needsSignIn)
    return { userName: classmate.name, accountId: null, studentId: classmate.id }
  }
  const userName = joining.userName.trim()
  if (!userName || userName.length > LONGEST_LEARNER_NAME) throw refusal(400, SESSION_REFUSALS.badName).at('userName')
  return { userName, accountId: null, studentId: null }
}

/** A class whose students make its list takes a newcomer in. */
function admit(call: Call, { classId, code }: SessionRow, studentId: string): void {
  const { db } = call
  if (!classId || attendsClass(db, studentId, classId)) return
  const section = findClassByCode(db, code)
  if (!section || !takesNewcomers(section)) throw refusal(403, SESSION_REFUSALS.needsSignIn)
  addToClass(db, classId, studentId, call.now)
  tellRoster(call, classId)
}

/** A guest has only a name to show, so gets a place back only while nobody uses it. */
function findOwnPlace({ bus }: Call, learners: Member[], { userName, accountId, studentId }: Identity) {
  const name = userName.toLowerCase()
  const earlier = learners.find((other) =>
    studentId ? other.studentId === studentId : other.userName.toLowerCase() === name,
  )
  const isTaken = earlier && !accountId && (earlier.accountId || bus.isHeard(addressOf(earlier)))
  if (isTaken) throw refusal(409, SESSION_REFUSALS.nameInUse)
  return earlier
}
