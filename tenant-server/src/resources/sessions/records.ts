import type { Store } from '../../store/Store.ts'

/** A session that nobody has stopped ends by itself after a school day. */
const LONGEST_SESSION = 12 * 60 * 60_000

export interface SessionRow {
  token: string
  code: string
  teacherId: string
  classId: string | null
  className: string | null
  rosterTypeId: string | null
  state: 'PAUSE' | 'RESUME' | null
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
  /** The classmate that the member is. */
  studentId: string | null
}

const SESSIONS = `
  SELECT token, class_session.code, teacher_id AS teacherId, class_id AS classId, title AS className,
    roster_type_id AS rosterTypeId, state
  FROM class_session LEFT JOIN class ON class.id = class_id`

const MEMBERS = `
  SELECT user_token AS userToken, session_token AS sessionToken, mode, user_name AS userName,
    device_name AS deviceName, device_type AS deviceType, account_id AS accountId, student_id AS studentId
  FROM class_session_member JOIN class_session ON token = session_token AND started_at > ?`

/** The newest running sessions of a teacher come first. */
export function findRunningOfTeacher(db: Store, teacherId: string, now: number): SessionRow[] {
  return db.all(
    `${SESSIONS} WHERE teacher_id = ? AND started_at > ? ORDER BY started_at DESC, created_at DESC`,
    teacherId,
    now - LONGEST_SESSION,
  )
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

/** Sessions that nobody has stopped would leave their cards and the learners' names behind. */
export function removeEnded(db: Store, now: number): void {
  db.run('DELETE FROM class_session WHERE started_at <= ?', now - LONGEST_SESSION)
}

/** A session that the teacher has made and not started yet. */
export function findPrepared(db: Store, teacherId: string, code: string): SessionRow | undefined {
  return db.one(`${SESSIONS} WHERE teacher_id = ? AND class_session.code = ? AND started_at IS NULL`, teacherId, code)
}

export function teaches(db: Store, teacherId: string, { teacherId: owner, classId }: SessionRow): boolean {
  const sql = 'SELECT 1 FROM class_teacher WHERE account_id = ? AND class_id = ?'
  return owner === teacherId || (classId !== null && db.one(sql, teacherId, classId) !== undefined)
}

/** The member of a running session that a user token names, unless a teacher has removed it. */
export function findMember(db: Store, userToken: string, now: number): Member | undefined {
  return db.one(`${MEMBERS} WHERE user_token = ? AND presence <> 'removed'`, now - LONGEST_SESSION, userToken)
}

/** Who takes part right now. */
export function findMembers(db: Store, sessionToken: string, now: number): Member[] {
  return db.all(`${MEMBERS} WHERE token = ? AND presence = 'here'`, now - LONGEST_SESSION, sessionToken)
}

export function addMember(db: Store, member: Member): void {
  db.run(
    `INSERT INTO class_session_member
       (user_token, session_token, mode, user_name, device_name, device_type, account_id, student_id)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    member.userToken,
    member.sessionToken,
    member.mode,
    member.userName,
    member.deviceName,
    member.deviceType,
    member.accountId,
    member.studentId,
  )
}

/** Somebody whom a teacher has removed stays so. */
export function setPresence(db: Store, userToken: string, presence: 'here' | 'away' | 'removed'): void {
  db.run(
    "UPDATE class_session_member SET presence = ? WHERE user_token = ? AND presence <> 'removed'",
    presence,
    userToken,
  )
}

/** The groups of the session's class to which a student belongs. */
export function findGroupIds(db: Store, classId: string | null, studentId: string | null): string[] {
  return db
    .all<{ id: string }>(
      `SELECT student_group.id FROM student_group
         JOIN grouping ON grouping.id = grouping_id AND class_id = ?
         JOIN student_group_member ON group_id = student_group.id AND account_id = ?
       ORDER BY grouping_id, position`,
      classId,
      studentId,
    )
    .map(({ id }) => id)
}

/** A session as its pages read it. */
export function toSessionRecord({ token, code, classId, className, state }: SessionRow) {
  return {
    sessionToken: token,
    sessionCode: code,
    sectionId: classId,
    sectionName: className,
    sessionState: state,
    sourceSystem: 'Orvanta',
  }
}
