import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { formatUserFullname, isLegibleName } from '#foundation/users/userNames.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type Joining, type JoinResult, LONGEST_LEARNER_NAME, SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { newSecret } from '../../auth/secrets.ts'
import type { User } from '../../auth/users.ts'
import { hasLostUser } from '../../http/hasLostUser.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { findClassByCode, findStudents } from '../classes/records.ts'
import { attendsClass, takesNewcomers } from '../classes/rights.ts'
import { addToClass } from '../classes/students.ts'
import { tellRoster } from '../classes/tellRoster.ts'
import { findClaimable } from './classLists.ts'
import { deviceToken, giveToDevice, isDeviceOf, knowDevice, leaveClosedPlaces, takeFromDevices } from './devices.ts'
import { findLearnerPlace, noteWish } from './learnerPlaces.ts'
import {
  findEarlierPlaces,
  findGroupIds,
  findPlaces,
  findRunning,
  findRunningByCode,
  findRunningOfClass,
  isLearner,
  type Member,
  MOST_GUESTS,
  type SessionRow,
  saveMember,
} from './records.ts'
import { mayPresent } from './rights.ts'
import { tellOfMembers } from './syncSession.ts'
import { isTaught } from './whoTeaches.ts'

type Identity = Pick<Member, 'userName' | 'accountId' | 'studentId'>

/**
 * Lets somebody into the running session of a code: learners as guests or signed in, and the class's teachers. Whoever
 * has been there before gets the same place again, and so counts once.
 */
export function joinSession(call: Call, user: User | null, joining: Joining): JoinResult {
  const { deviceName = '', deviceType = '', mode = deviceType || 'learner' } = joining
  const session = findByCode(call, joining.sessionCode, isLearner({ mode }))
  const seat = { sessionToken: session.token, mode, deviceName, deviceType }
  if (isLearner(seat)) return joinAsLearner(call, seat, joining, () => readLearner(call, session, user, joining))
  const { db, now } = call
  const identity = readPresenter(call, session, user, joining)
  const earlier = findPlaces(db, session.token, now).find(
    (other) => other.mode === mode && other.accountId === identity.accountId && other.deviceName === deviceName,
  )
  return welcome(call, saveMember(call, { ...identity, ...seat, userToken: earlier?.userToken ?? newSecret() }))
}

function joinAsLearner(
  call: Call,
  seat: Omit<Member, keyof Identity | 'userToken'>,
  { isNewcomer }: Joining,
  identify: () => Identity,
): JoinResult {
  const { db } = call
  const device = knowDevice(call)
  const { member, holder, wasRemoved, isBack } = db.together(() => {
    const identity = identify()
    leaveClosedPlaces(call, seat.sessionToken)
    const { earlier, holder } = findLearnerPlace(call, seat.sessionToken, identity, device, isNewcomer)
    if (holder) return { holder }
    if (!earlier && !identity.studentId && !hasRoomForGuest(call, seat.sessionToken))
      throw refusal(409, SESSION_REFUSALS.full)
    const isOfDevice = earlier !== undefined && isDeviceOf(db, earlier, device)
    if (earlier && !identity.accountId && !isOfDevice) takeFromDevices(db, earlier)
    const userToken = earlier?.userToken ?? newSecret()
    const member = saveMember(call, { ...identity, ...seat, userToken })
    return { member, wasRemoved: earlier?.isRemoved === 1, isBack: isOfDevice && !identity.studentId }
  })
  if (member) {
    const welcomed = welcome(call, member, device)
    // Who is back within seconds doesn't count as newly come, and presenters know only of the removal.
    if (wasRemoved) tellOfMembers(call, seat.sessionToken)
    return isBack ? { ...welcomed, isBack } : welcomed
  }
  noteWish(call, holder)
  throw refusal(409, SESSION_REFUSALS.nameInUse)
}

/** Whether a session has room for one more guest. */
function hasRoomForGuest({ db }: Call, sessionToken: string): boolean {
  const sql = `SELECT count(*) FROM class_session_member
    WHERE session_token = ? AND mode = 'learner' AND student_id IS NULL AND NOT is_removed`
  return db.value<number>(sql, sessionToken)! < MOST_GUESTS
}

/** Hands a member what its page needs to take part. */
export function welcome(call: Call, member: Member, device = isLearner(member) ? knowDevice(call) : undefined) {
  const { db, now, user } = call
  const { sessionToken, userToken, userName, mode, studentId } = member
  const { code, classId, className, rosterTypeId, lessonName } = findRunning(db, sessionToken, now)!
  if (device) giveToDevice(db, userToken, device, user && user.id === studentId ? user.id : null)
  return {
    sessionToken,
    sessionCode: code,
    userToken,
    collaborationToken: device && deviceToken(device),
    userName,
    mode,
    userGroups: findGroupIds(db, classId, studentId),
    section: { id: classId, title: className, rosterType: rosterTypeId },
    lessonName: lessonName ?? undefined,
    sourceSystem: PROTOCOL.SOURCE.orvanta,
  } satisfies JoinResult
}

export const SESSION_CODE = 'session code'

export function findByCode(call: Call, code: string, isForLearner = true): SessionRow {
  // A code has so few characters that somebody could try them all.
  const guesses = Guesses.at(call, SESSION_CODE)
  if (guesses.areUsedUp) throw refusal(403, 'error.too.many.tries')
  const session = findRunningByCode(call.db, code.trim(), call.now)
  const found = session ?? (isForLearner ? findTaught(call, code.trim()) : undefined)
  if (found) return found
  guesses.countFailure(code.trim())
  throw refusal(403, SESSION_REFUSALS.notActive)
}

/** Each teacher of a class has a code of their own. Once their session is over, it leads to who has taught the class last. */
function findTaught(call: Call, code: string): SessionRow | undefined {
  const classId = findClassByCode(call.db, code)?.id
  const running = classId ? findRunningOfClass(call.db, classId, call.now).sort((a, b) => b.taughtAt - a.taughtAt) : []
  return running.find((one) => isTaught(call, one)) ?? running[0]
}

function readPresenter(call: Call, session: SessionRow, user: User | null, { userName }: Joining): Identity {
  if (hasLostUser(call)) throw refusal(401, MESSAGE_KEYS.sessionInvalid)
  if (!user || !mayPresent(call.db, user.id, session)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return { userName, accountId: user.id, studentId: null }
}

/** Who joins: a signed-in student, a guest as one of the listed classmates, or without a class anybody. */
function readLearner(call: Call, session: SessionRow, user: User | null, joining: Joining): Identity {
  const { db } = call
  if (user?.type === 'STUDENT') {
    admit(call, session, user)
    return { userName: nameStudent(call, session, user), accountId: user.id, studentId: user.id }
  }
  if (session.classId) {
    const classmate = findClaimable(db, session.classId).find(({ id }) => id === joining.sourceSystemUserId)
    if (!classmate) throw refusal(403, SESSION_REFUSALS.needsSignIn)
    return { userName: classmate.name, accountId: null, studentId: classmate.id }
  }
  const userName = joining.userName.trim()
  if (!isLegibleName(userName) || userName.length > LONGEST_LEARNER_NAME)
    throw refusal(400, SESSION_REFUSALS.badName).at('userName')
  return { userName, accountId: null, studentId: null }
}

/** A class's list tells namesakes apart. Without a class, they are told apart as they come. */
function nameStudent({ db, now }: Call, { classId, token }: SessionRow, user: User): string {
  const classmate = classId && findStudents(db, classId).find(({ id }) => id === user.id)
  const name = formatUserFullname(classmate || user) || user.login
  const namesakes = findEarlierPlaces(db, token, { userName: name, studentId: null }, now)
  const isShared = namesakes.some((place) => !place.isRemoved && place.studentId !== user.id)
  return isShared ? formatUserFullname({ ...user, namesakeLogin: user.login }) : name
}

/** Whether the code puts the student on the class's list: where students make it, and the school lets this one join classes. */
export function isNewcomer({ db }: Pick<Call, 'db'>, { classId, code }: SessionRow, student: User): boolean {
  const section = classId && !attendsClass(db, student.id, classId) ? findClassByCode(db, code) : undefined
  return section !== undefined && takesNewcomers(section) && student.permissions.includes('STUDENT_CLASS_JOIN')
}

function admit(call: Call, session: SessionRow, student: User): void {
  const { classId } = session
  if (!classId || attendsClass(call.db, student.id, classId)) return
  if (!isNewcomer(call, session, student)) throw refusal(403, SESSION_REFUSALS.needsSignIn)
  addToClass(call.db, classId, student.id, call.now)
  tellRoster(call, classId)
}
