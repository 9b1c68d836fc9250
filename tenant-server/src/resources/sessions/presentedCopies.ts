import type { User } from '../../auth/users.ts'
import { readLesson } from '../lessons/records.ts'
import { mayEditLesson } from '../lessons/rights.ts'
import { findRunningOfTeacher, type SessionCall, type SessionRow } from './records.ts'

type TeacherCall = Pick<SessionCall, 'db' | 'now'> & { user: User }

/** The copy on which the session has presented a stored lesson, also once it was kept, unless its teacher has given it up. */
export function findCopyOf(call: TeacherCall, { trackerId }: SessionRow, lessonId: string): string | undefined {
  const sql = 'SELECT copy_id FROM delivered_lesson WHERE tracker_id = ? AND lesson_id = ?'
  const copyId = call.db.value<string | null>(sql, trackerId, lessonId)
  const isHers = copyId && mayEditLesson(call, copyId) && !readLesson(call.db, copyId)?.discarded
  return isHers ? copyId : undefined
}

/** The stored lesson that the teacher presents on this copy. */
export function findOriginalOf({ db, now, user }: TeacherCall, copyId: string): string | undefined {
  const copy = readLesson(db, copyId)
  if (copy?.temporary) return copy.sourceLessonId
  const [session] = findRunningOfTeacher(db, user.id, now)
  const sql = 'SELECT lesson_id FROM delivered_lesson WHERE tracker_id = ? AND copy_id = ?'
  return session && db.value<string>(sql, session.trackerId, copyId)
}
