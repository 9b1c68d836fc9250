import { foldName } from '#foundation/users/userNames.ts'
import { CLASS_SESSION_CONSTANTS } from '#presenter/session/CLASS_SESSION_CONSTANTS.ts'
import type { ConnectedUser } from '../../../contract/sessions.ts'
import { hashSecret } from '../../auth/secrets.ts'
import type { Bus } from '../../bus/Bus.ts'
import { compareNames } from '../../http/compareNames.ts'
import type { Store } from '../../store/Store.ts'

/**
 * A session that nobody has stopped ends by itself so long after its teacher last came, presented or asked something. A night
 * is longer, and hardly ever is a school day without any of these.
 */
export const LONGEST_SESSION = 9 * 60 * 60_000

/** In a session: more than any hall holds. */
export const MOST_GUESTS = 1500

/** For so long after its end a poll takes answers that were submitted before, and had no way to the school. */
export const ON_ITS_WAY = 60_000

/**
 * Given as the time of asking, it also finds sessions that are over and wait for such answers. Those have started at 0,
 * and so have run out of time for everybody else.
 */
export const EVEN_OVER = 0

/** What requests and messages of the event bus both bring along. */
export interface SessionCall {
  db: Store
  now: number
  bus: Bus
}

export interface SessionRow {
  token: string
  code: string
  teacherId: string
  classId: string | null
  className: string | null
  rosterTypeId: string | null
  state: 'PAUSE' | 'RESUME' | null
  /** Names it in the history; none before it has started. */
  trackerId: string | null
  /** The stored lesson that is presented, in place or as a copy. */
  lessonId: string | null
  lessonName: string | null
  tempLessonId: string | null
  /** Whether the teacher had its notes and questions when they began to present it. */
  hasAnswers: number
  /** When its teacher last began, came back or taught: its day is counted from there. */
  startedAt: number | null
  /** The browser at which it is taught: a board's, or that of the teacher's own laptop. */
  browser: string | null
  /** When its teacher last did something there that teaches the class. */
  taughtAt: number
  /** When its teacher has gone from there; 0 while there. */
  leftAt: number
}

export interface Member {
  userToken: string
  sessionToken: string
  mode: string
  userName: string
  deviceName: string
  deviceType: string
  /** Whoever was signed in when joining. */
  accountId: string | null
  /** The student of the school that the member is. */
  studentId: string | null
}

/** A member's place in its session, which outlasts connections. */
export interface Place extends Member {
  /** A teacher has removed its member. */
  isRemoved: number
  /** When somebody at another device last asked for it. */
  wantedAt: number | null
  /** When its member last joined. */
  cameAt: number
}

const HANDSET = CLASS_SESSION_CONSTANTS.ROSKELQ.DEVICE_TYPE

const SESSIONS = `
  SELECT token, class_session.code, teacher_id AS teacherId, class_id AS classId, title AS className,
    roster_type_id AS rosterTypeId, state, tracker_id AS trackerId, lesson_id AS lessonId, lesson_name AS lessonName,
    temp_lesson_id AS tempLessonId, has_answers AS hasAnswers, started_at AS startedAt,
    browser, taught_at AS taughtAt, left_at AS leftAt
  FROM class_session LEFT JOIN class ON class.id = class_id`

const PLACES = `
  SELECT user_token AS userToken, session_token AS sessionToken, mode, user_name AS userName,
    device_name AS deviceName, device_type AS deviceType, account_id AS accountId, student_id AS studentId,
    is_removed AS isRemoved, wanted_at AS wantedAt, came_at AS cameAt
  FROM class_session_member JOIN class_session ON token = session_token AND started_at > ?`

/** Whoever asks a teacher for a place that is held elsewhere is listed for so long. */
const WANTED_TIME = 5 * 60_000

/** The newest running sessions of a teacher come first. */
export function findRunningOfTeacher(db: Store, teacherId: string, now: number): SessionRow[] {
  return db.all(
    `${SESSIONS} WHERE teacher_id = ? AND started_at > ? ORDER BY started_at DESC, created_at DESC`,
    teacherId,
    now - LONGEST_SESSION,
  )
}

export function findAllRunning(db: Store, now: number): SessionRow[] {
  return db.all(`${SESSIONS} WHERE started_at > ?`, now - LONGEST_SESSION)
}

/** Co-teachers run theirs side by side. */
export function findRunningOfClass(db: Store, classId: string, now: number): SessionRow[] {
  return db.all(`${SESSIONS} WHERE class_id = ? AND started_at > ?`, classId, now - LONGEST_SESSION)
}

export function findRunningByCode(db: Store, code: string, now: number): SessionRow | undefined {
  return db.one(
    `${SESSIONS} WHERE class_session.code = ? AND started_at > ? ORDER BY started_at DESC`,
    code,
    now - LONGEST_SESSION,
  )
}

export function findRunning(db: Store, token: string, now: number): SessionRow | undefined {
  return db.one(`${SESSIONS} WHERE token = ? AND started_at > ?`, token, now - LONGEST_SESSION)
}

/** The lesson that pages show for the session: the stored one, or its copy. */
export const presentedIdOf = ({ tempLessonId, lessonId }: SessionRow): string | null => tempLessonId ?? lessonId

export function isPresented({ db, now }: Pick<SessionCall, 'db' | 'now'>, lessonId: string): boolean {
  const sql = 'SELECT 1 FROM class_session WHERE ifnull(temp_lesson_id, lesson_id) = ? AND started_at > ?'
  return db.one(sql, lessonId, now - LONGEST_SESSION) !== undefined
}

/** The sessions that nobody has stopped, and whose day is over. */
export function findExpired(db: Store, now: number): SessionRow[] {
  return db.all(`${SESSIONS} WHERE started_at > 0 AND started_at <= ?`, now - LONGEST_SESSION)
}

/** The teacher has come, presents or asks something: a session that goes on doesn't end in the midst of a lesson. */
export function renewDay(db: Store, token: string, now: number): void {
  db.run('UPDATE class_session SET started_at = ? WHERE token = ? AND started_at > 0', now, token)
}

/** Ends a session for everybody. Where it `isAwaited`, its learners' places go later, as only they prove who answers. */
export function closeSession(db: Store, token: string, isAwaited: boolean): void {
  if (isAwaited) db.run('UPDATE class_session SET started_at = 0, state = NULL WHERE token = ?', token)
  else db.run('DELETE FROM class_session WHERE token = ?', token)
}

/** The sessions that have waited for their last answers long enough. */
export function dropAwaited(db: Store, now: number): void {
  const hasEnded = 'EXISTS (SELECT 1 FROM session_tracker WHERE id = tracker_id AND ended_at <= ?)'
  db.run(`DELETE FROM class_session WHERE started_at = 0 AND ${hasEnded}`, now - ON_ITS_WAY)
}

/** A session that the teacher has made and not started yet. */
export function findPrepared(db: Store, teacherId: string, code: string): SessionRow | undefined {
  return db.one(`${SESSIONS} WHERE teacher_id = ? AND class_session.code = ? AND started_at IS NULL`, teacherId, code)
}

/** The member of a running session that a user token names, unless a teacher has removed it. */
export function findMember(db: Store, userToken: string, now: number): Member | undefined {
  return db.one(`${PLACES} WHERE user_token = ? AND NOT is_removed`, now - LONGEST_SESSION, userToken)
}

export function wasRemoved(db: Store, userToken: string): boolean {
  return db.one('SELECT 1 FROM class_session_member WHERE user_token = ? AND is_removed', userToken) !== undefined
}

/** Everybody who has a place in the session, there or away. */
export function findPlaces(db: Store, sessionToken: string, now: number): Place[] {
  return db.all(`${PLACES} WHERE token = ? AND NOT is_removed`, now - LONGEST_SESSION, sessionToken)
}

/** Those that a learner may have had before: a student's, or else under the name. Who was removed may be let in again. */
export function findEarlierPlaces(
  db: Store,
  sessionToken: string,
  { studentId, userName }: Pick<Member, 'studentId' | 'userName'>,
  now: number,
): Place[] {
  const [column, value] = studentId ? ['student_id', studentId] : ['folded_name', foldName(userName)]
  const sql = `${PLACES} WHERE token = ? AND mode = 'learner' AND ${column} = ? ORDER BY user_token`
  return db.all(sql, now - LONGEST_SESSION, sessionToken, value)
}

/** Who takes part right now, by name: the presenters, the learners who listen, and those who stand there with another device. */
export function findMembers(call: SessionCall, sessionToken: string): Member[] {
  return findPlaces(call.db, sessionToken, call.now)
    .filter((place) => !isAway(call, place) || (place.wantedAt && place.wantedAt > call.now - WANTED_TIME))
    .sort((one, other) => compareNames(one.userName, other.userName))
}

export function isAway({ bus }: Pick<SessionCall, 'bus'>, member: Member): boolean {
  return isLearner(member) && !bus.isAttended(addressOf(member))
}

/** Whether somebody would miss the session: it is a class's, or learners are in it. */
export function isInUse(call: SessionCall, { classId, token }: SessionRow): boolean {
  return classId !== null || findMembers(call, token).some(isLearner)
}

export function isLearner({ mode }: Pick<Member, 'mode'>): boolean {
  return mode === 'learner'
}

/** Names a learner in results. A guest has the id of the place. */
export function learnerIdOf({ studentId, userToken }: Member): string {
  return studentId ?? `guest-${hashSecret(userToken).slice(0, 32)}`
}

/** Where a member alone is spoken to. */
export function addressOf({ sessionToken, userToken }: Pick<Member, 'sessionToken' | 'userToken'>): string {
  return `${sessionToken}.user.${userToken}`
}

/** From its first learner, lesson or activity on, a session counts as used. */
export function noteUse(db: Store, sessionToken: string): void {
  const sql = 'UPDATE session_tracker SET is_idle = 0 WHERE id = (SELECT tracker_id FROM class_session WHERE token = ?)'
  db.run(sql, sessionToken)
}

/** The class of the teacher's newest session that was used. */
export function findLastTaught(db: Store, teacherId: string): string | undefined {
  const sql = `SELECT class_id FROM session_tracker
    WHERE teacher_id = ? AND class_id IS NOT NULL AND is_idle = 0 ORDER BY started_at DESC LIMIT 1`
  return db.value<string>(sql, teacherId)
}

/** Adds a member, or notes the device with which one has come again, also after having been removed. */
export function saveMember({ db, now }: Pick<SessionCall, 'db' | 'now'>, member: Member): Member {
  if (isLearner(member)) noteUse(db, member.sessionToken)
  db.save(
    `INSERT INTO class_session_member
       (user_token, session_token, mode, user_name, folded_name, device_name, device_type, account_id, student_id,
        came_at)
     VALUES (@userToken, @sessionToken, @mode, @userName, @foldedName, @deviceName, @deviceType, @accountId, @studentId,
       @now)
     ON CONFLICT DO UPDATE SET
       user_name = excluded.user_name, folded_name = excluded.folded_name, came_at = excluded.came_at,
       device_name = excluded.device_name, device_type = excluded.device_type, is_removed = 0, wanted_at = NULL`,
    { ...member, foldedName: foldName(member.userName), now },
  )
  return member
}

/** The groups of the session's class to which a student belongs. */
export function findGroupIds(db: Store, classId: string | null, studentId: string | null): string[] {
  return db.values<string>(
    `SELECT student_group.id FROM student_group
       JOIN grouping ON grouping.id = grouping_id AND class_id = ?
       JOIN student_group_member ON group_id = student_group.id AND account_id = ?
     ORDER BY grouping_id, position`,
    classId,
    studentId,
  )
}

export function toConnectedUser(call: SessionCall, member: Member): ConnectedUser {
  const { userToken, userName, mode, deviceName, accountId } = member
  // Handsets don't join: only the board's page knows them, and couldn't remove a guest who poses as one.
  const deviceType = member.deviceType === HANDSET ? '' : member.deviceType
  const sourceSystemUserId = isLearner(member) ? learnerIdOf(member) : null
  const known = { userToken, userName, mode, deviceName, deviceType, userId: accountId, sourceSystemUserId }
  return isAway(call, member) ? { ...known, isAway: true } : known
}

/** Where cards for a learner are shown: to all, to them alone, and to each of their groups. */
export function findAddresses(db: Store, { sessionToken, userToken, studentId }: Member, now: number): string[] {
  const { classId = null } = findRunning(db, sessionToken, now) ?? {}
  const groups = findGroupIds(db, classId, studentId).map((id) => `group.${id}`)
  return ['learner', `user.${userToken}`, ...groups].map((part) => `${sessionToken}.${part}`)
}
