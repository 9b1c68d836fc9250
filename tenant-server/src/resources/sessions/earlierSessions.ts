import { isPollCard } from '#lesson/model/cardKinds.ts'
import type { EarlierSession } from '../../../contract/sessions.ts'
import type { User } from '../../auth/users.ts'
import { teachesClass } from '../classes/rights.ts'
import { findPollId } from '../lessons/pollSessions.ts'
import { readLesson } from '../lessons/records.ts'
import { findOpenPoll } from '../polls/records.ts'
import { findRunningOfTeacher, isInUse, presentedIdOf, type SessionCall } from './records.ts'

type TeacherCall = SessionCall & { user: User; newId: () => string }

interface Row extends EarlierSession {
  classId: string | null
  teacherId: string
}

/**
 * The sessions that have left polls with a lesson, as far as they are this teacher's, or of a class that they teach too. The
 * latest first.
 */
export function findEarlierSessions({ db, now, user }: TeacherCall, lessonId: string): EarlierSession[] {
  const pollIds = (readLesson(db, lessonId)?.cards ?? []).filter(isPollCard).map(findPollId)
  const [running] = findRunningOfTeacher(db, user.id, now)
  const rows = db.all<Row>(
    `SELECT held.id, title AS className, held.class_id AS classId, held.teacher_id AS teacherId,
       min(poll.started_at) AS startedAt
     FROM poll JOIN session_tracker held ON held.id = tracker_id LEFT JOIN class ON class.id = held.class_id
     WHERE poll.id IN (SELECT value FROM json_each(?)) AND held.id IS NOT ? GROUP BY held.id ORDER BY startedAt DESC`,
    JSON.stringify(pollIds),
    running?.trackerId ?? null,
  )
  return rows
    .filter(({ teacherId, classId }) => teacherId === user.id || teachesClass(db, user.id, classId))
    .map(({ id, className, startedAt }) => ({ id, className, startedAt }))
}

/**
 * A session without a class may last all day. Whoever comes to it after everybody has left is another class, so what they
 * do is kept by itself.
 */
export function partSession(call: TeacherCall, lessonId: string): void {
  const { db, now, user, newId } = call
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (!session || presentedIdOf(session) === lessonId || isInUse(call, session)) return
  const hasLeft = `SELECT 1 FROM session_tracker WHERE id = ?
    AND (id IN (SELECT tracker_id FROM poll) OR id IN (SELECT tracker_id FROM lesson_board))`
  if (findOpenPoll(call, session.trackerId) || !db.one(hasLeft, session.trackerId)) return
  const trackerId = newId()
  db.together(() => {
    db.run('UPDATE session_tracker SET ended_at = ? WHERE id = ?', now, session.trackerId)
    const sql = 'INSERT INTO session_tracker (id, teacher_id, started_at, is_idle) VALUES (?, ?, ?, 1)'
    db.run(sql, trackerId, user.id, now)
    db.run('UPDATE class_session SET tracker_id = ? WHERE token = ?', trackerId, session.token)
  })
}
