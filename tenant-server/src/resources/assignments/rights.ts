import { ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { ASSIGNMENT_REFUSALS } from '../../../contract/assignments.ts'
import { type Refusal, refusal } from '../../http/refusal.ts'
import type { Sitting } from '../assessmentEngine/records.ts'
import { attendsClass, denied, teachesClass } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import type { Grant, Right } from '../drive/core/Rights.ts'
import { requireRight, rightsOf } from '../drive/core/rightsOf.ts'
import { findResponse, findTracker, type Response, selectResponses, selectTrackers, type Tracker } from './records.ts'

export interface OpenResponse {
  tracker: Tracker
  response: Response
}

/** An assignment or a rubric by the drive's rights. */
export function requireOfType(reader: Reader, id: string, objectType: string, right: Right): Entry {
  const entry = realEntry(reader.db, requireRight(reader, id, right))
  if (entry.objectType !== objectType) throw denied()
  return entry
}

export function mayManage({ db, user }: Reader, { classId }: Pick<Tracker, 'classId'>): boolean {
  return !!user?.permissions.includes('TEACHER_ASSIGNMENT_ACCESS') && teachesClass(db, user.id, classId)
}

/**
 * The reader's own response, if they are on the class's list and the delivery has started. A start that is put off takes
 * nobody's work away.
 */
export function findOwnResponse({ db, now, user }: Reader, tracker: Tracker): Response | undefined {
  if (!user || !attendsClass(db, user.id, tracker.classId)) return undefined
  const [response] = selectResponses(db, 'tracker_id = ? AND account_id = ?', tracker.id, user.id)
  return now < tracker.startDate && response?.status === 'CREATED' ? undefined : response
}

export const takesWork = ({ tracker, response }: OpenResponse): boolean =>
  response.status === 'OPENED' && !tracker.isClosed

/** For so long after its end, work takes what its students were just writing, perhaps on a device without network. */
const GRACE = 60_000

export function takesLastWords({ now }: Reader, { tracker, response }: OpenResponse): boolean {
  const end = Math.min(response.submittedAt ?? Infinity, tracker.closedAt ?? Infinity)
  return response.status !== 'CREATED' && now <= end + GRACE
}

/** A group turns in its response; each member goes on with their own assessments until the assignment is closed. */
export const takesAssessments = (open: OpenResponse): boolean =>
  takesWork(open) || (isMember(open.response) && open.response.status === 'COMPLETED' && !open.tracker.isClosed)

const isMember = ({ groupResponseId }: Response): boolean => groupResponseId !== null

export function requireTracker(reader: Reader, id: string): Tracker {
  const tracker = findTracker(reader.db, id)
  if (!tracker || !mayManage(reader, tracker)) throw denied()
  return tracker
}

/** A response for a teacher of its class, for its student, or for either. */
export function requireResponse(reader: Reader, id: string, role: 'teacher' | 'student' | 'either'): OpenResponse {
  const response = findResponse(reader.db, id)
  const tracker = response && findTracker(reader.db, response.trackerId)
  if (!response || !tracker) throw denied()
  const isTeacher = role !== 'student' && mayManage(reader, tracker)
  if (!isTeacher && (role === 'teacher' || findOwnResponse(reader, tracker)?.id !== id))
    throw refuseOwn(reader, response)
  return { tracker, response }
}

/** Who is no longer in the class hears that. */
function refuseOwn({ user }: Reader, own?: Response): Refusal {
  const hasLeft = own && !own.isEnrolled && own.studentId !== null && own.studentId === user?.id
  return hasLeft ? refusal(403, ASSIGNMENT_REFUSALS.hasLeft) : denied()
}

export function requireUnclosed({ isClosed }: Tracker): void {
  if (isClosed) throw refusal(409, ASSIGNMENT_REFUSALS.closed)
}

export function requireAtWork(open: OpenResponse): OpenResponse {
  requireUnclosed(open.tracker)
  if (!takesWork(open)) throw refusal(409, ASSIGNMENT_REFUSALS.notOpen)
  return open
}

/** The student's own response, while they may work in its folder. */
export function requireOwnFolder(reader: Reader, folderId: string): Entry {
  const [work] = selectResponses(reader.db, 'folder_id = ?', folderId)
  const tracker = work && findTracker(reader.db, work.trackerId)
  const response = tracker && findShare(reader, tracker, work)
  if (!response) throw denied()
  requireAtWork({ tracker, response })
  return findEntry(reader.db, folderId)!
}

/**
 * An assessment inside an assignment is taken only while the student's work goes on. What was written before it was
 * turned in or the assignment was closed may still arrive `afterwards`.
 */
export function requireReleased(reader: Reader, sitting: Sitting, afterwards = false): Sitting {
  const { kind, token } = sitting.delivery
  const where = 'id = (SELECT tracker_id FROM assignment_assessment WHERE delivery_token = ?)'
  const [tracker] = kind === 'SELF_PACED' ? selectTrackers(reader.db, where, token) : []
  if (!tracker) return sitting
  const response = findOwnResponse(reader, tracker)
  if (reader.user && !attendsClass(reader.db, reader.user.id, tracker.classId))
    throw refusal(403, ASSIGNMENT_REFUSALS.hasLeft)
  const isReleased = response && (afterwards ? response.status !== 'CREATED' : takesAssessments({ tracker, response }))
  if (!isReleased) throw refusal(409, ENGINE_REFUSALS.ended)
  return { ...sitting, turnedInAt: isMember(response) ? undefined : (response.submittedAt ?? undefined) }
}

/** The pictures of a tracker's instructions and rubric. */
export function mayOpenTrackerFile(reader: Reader, fileId: string): boolean {
  const where = 'id IN (SELECT tracker_id FROM assignment_tracker_file WHERE file_id = ?)'
  return selectTrackers(reader.db, where, fileId).some((one) => mayManage(reader, one) || findOwnResponse(reader, one))
}

/** The teacher's resources of a delivery. */
export const givenWithAssignment: Grant = (reader, entry) => {
  const where = 'id IN (SELECT tracker_id FROM assignment_tracker_resource WHERE entry_id = ?)'
  const trackers = reader.user ? selectTrackers(reader.db, where, entry.id) : []
  if (trackers.some((tracker) => mayManage(reader, tracker))) return { answers: true }
  const isAssigned = trackers.some((tracker) => findOwnResponse(reader, tracker))
  return isAssigned && { copy: !entry.protected && entry.objectType !== 'ASSESSMENT' }
}

/** The reader's response that a lesson is part of, if it is. */
export function findWorkOfLesson(reader: Reader, lesson: Pick<Entry, 'rootId'>): OpenResponse | undefined {
  const [work] = selectResponses(reader.db, 'folder_id = ?', lesson.rootId)
  const tracker = work && findTracker(reader.db, work.trackerId)
  const response = tracker && findShare(reader, tracker, work)
  return response && { tracker, response }
}

export function requireWorkOfLesson(reader: Reader, lesson: Pick<Entry, 'rootId'>): OpenResponse {
  const open = findWorkOfLesson(reader, lesson)
  if (open) return open
  const where = 'account_id = ? AND tracker_id = (SELECT tracker_id FROM assignment_response WHERE folder_id = ?)'
  throw refuseOwn(reader, selectResponses(reader.db, where, reader.user?.id ?? null, lesson.rootId)[0])
}

export function takesLastWordsIn(reader: Reader, lesson: Entry): boolean {
  const open = findWorkOfLesson(reader, lesson)
  return open !== undefined && takesLastWords(reader, open)
}

/** A response's folder. It holds only what its students have made, or copied by their own rights. */
export const heldInResponse: Grant = (reader, entry) => {
  const [work] = reader.user && entry.place === null ? selectResponses(reader.db, 'folder_id = ?', entry.id) : []
  const tracker = work && findTracker(reader.db, work.trackerId)
  if (!tracker) return undefined
  if (mayManage(reader, tracker)) return { copy: true, answers: true }
  const response = findShare(reader, tracker, work)
  return response && { copy: true, answers: true, edit: takesWork({ tracker, response }) }
}

/** Who reads an assignment reads its rubric. */
export const attachedToAssignment: Grant = (reader, { objectType, objectId }) => {
  if (objectType !== 'RUBRIC') return undefined
  const rights = reader.db
    .values<string>('SELECT id FROM assignment WHERE rubric_id = ?', objectId)
    .flatMap((id) => findEntry(reader.db, id) ?? [])
    .map((assignment) => rightsOf(reader, assignment))
  return rights.some(({ read }) => read) && { answers: rights.some(({ answers }) => answers) }
}

/** The reader's response, if this work is theirs or their group's. */
function findShare(reader: Reader, tracker: Tracker, work: Response): Response | undefined {
  const own = findOwnResponse(reader, tracker)
  return own && (own.groupResponseId ?? own.id) === work.id ? own : undefined
}
