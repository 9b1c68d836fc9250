import type { IncomingHttpHeaders } from 'node:http'
import { ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import { hasLostUser } from '../../http/hasLostUser.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { requireReleased } from '../assignments/rights.ts'
import { teachesClass } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import type { FileReader } from '../files/grounds.ts'
import { findDeviceMembers, readDevice } from '../sessions/devices.ts'
import { findEarlierPlaces, findMember, isLearner, learnerIdOf, type Member } from '../sessions/records.ts'
import { isOwnPlace } from '../sessions/rights.ts'
import { type Delivery, findDelivery, findSitting, type Sitting } from './records.ts'

/** A student is known by the sign-in, or by the device that is in a session. */
export interface StudentCall {
  db: Store
  now: number
  user: User | null
  headers: IncomingHttpHeaders
  body: { userToken?: string }
}

export const denied = () => refusal(403, MESSAGE_KEYS.accessDenied)

/** To whom it isn't open. The page of a student whose sign-in has ended asks for it, and goes on. */
export function notFound(call: Pick<StudentCall, 'user' | 'headers'>) {
  return hasLostUser(call) ? refusal(401, MESSAGE_KEYS.sessionInvalid) : refusal(403, ENGINE_REFUSALS.notFound)
}

/** The teachers of its class may, and without a class its owner. */
export function mayManage(db: Store, user: User | null, { classId, ownerId }: Pick<Delivery, 'classId' | 'ownerId'>) {
  return user !== null && (classId ? teachesClass(db, user.id, classId) : user.id === ownerId)
}

export function requireDelivery({ db, user }: { db: Store; user: User }, token: string): Delivery {
  const delivery = findDelivery(db, token)
  if (!delivery || !mayManage(db, user, delivery)) throw denied()
  return delivery
}

/** The caller's place in the session that a delivery is bound to. */
export function findLearner(
  { db, now, user, headers, body }: StudentCall,
  { sessionToken }: Delivery,
): Member | undefined {
  if (!sessionToken) return undefined
  const named = body.userToken ? findMember(db, body.userToken, now) : undefined
  if (named?.sessionToken === sessionToken && isLearner(named)) {
    if (isOwnPlace(db, named, { user, device: readDevice(headers) })) return named
    // The student's page then asks to sign in, and goes on.
    if (named.accountId && !user) throw refusal(401, MESSAGE_KEYS.sessionInvalid)
  }
  if (!user) return undefined
  return findEarlierPlaces(db, sessionToken, { studentId: user.id, userName: '' }, now).find((one) => !one.isRemoved)
}

/** The student's token only names the record: the caller has to be that student. */
export function requireSitting(call: StudentCall, studentToken: string, afterwards = false): Sitting {
  const sitting = findSitting(call.db, studentToken)
  if (!sitting || !isStudent(call, sitting)) throw notFound(call)
  return requireReleased(call, sitting, afterwards)
}

function isStudent(call: StudentCall, { delivery, student }: Sitting): boolean {
  const isSignedIn = call.user?.id === student.studentId
  if (delivery.kind !== 'LIVE') return isSignedIn
  if (delivery.status === 'ENDED')
    return isSignedIn || (student.device !== null && student.device === readDevice(call.headers))
  const learner = findLearner(call, delivery)
  return learner !== undefined && learnerIdOf(learner) === student.studentId
}

/** A delivery's pictures are open to its teachers, and to the students who have begun it. */
export function mayOpenDeliveryFile(reader: FileReader, fileId: string): boolean {
  return mayReadOneOf(reader, 'SELECT delivery_token FROM delivery_file WHERE file_id = ?', fileId)
}

/** The drive's grant for the games on a delivery's cards. */
export function playedInDelivery(reader: Reader, { objectId }: Entry) {
  return mayReadOneOf(reader, 'SELECT delivery_token FROM delivery_activity WHERE activity_id = ?', objectId) && {}
}

function mayReadOneOf(reader: Reader, tokens: string, shownId: string): boolean {
  const { db, user } = reader
  const deliveries = db.all<Pick<Delivery, 'token' | 'classId' | 'ownerId'>>(
    `SELECT token, class_id AS classId, owner_id AS ownerId FROM delivery WHERE token IN (${tokens})`,
    shownId,
  )
  if (deliveries.length === 0) return false
  const learners = findDeviceMembers(reader).map(learnerIdOf)
  const sql = `SELECT 1 FROM student_delivery
    WHERE delivery_token = ? AND student_id IN (SELECT value FROM json_each(?)) AND status <> 'CREATED'`
  const readers = JSON.stringify([...learners, user?.id])
  return deliveries.some((one) => mayManage(db, user, one) || db.one(sql, one.token, readers))
}
