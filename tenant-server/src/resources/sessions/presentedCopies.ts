import type { User } from '../../auth/users.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { listHeldActivities } from '../learningActivities/inLessons.ts'
import { readLesson } from '../lessons/records.ts'
import { findLessonEntry, mayEditLesson } from '../lessons/rights.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import { findRunningOfTeacher, type SessionCall, type SessionRow } from './records.ts'

type TeacherCall = Pick<SessionCall, 'db' | 'now'> & { user: User }

/**
 * The copy on which the session has presented a stored lesson, also once it was kept: until its teacher gives it up, or the
 * lesson is edited. What runs on it goes on all the same.
 */
export function findCopyOf(call: TeacherCall & SessionCall, session: SessionRow, lesson: Entry): string | undefined {
  const { db } = call
  const sql = 'SELECT copy_id FROM delivered_lesson WHERE tracker_id = ? AND lesson_id = ?'
  const copy = findLessonEntry(db, db.value(sql, session.trackerId, lesson.objectId))
  if (!copy || !mayEditLesson(call, copy) || readLesson(db, copy.objectId)?.discarded) return undefined
  const isRunning =
    copy.objectId === session.tempLessonId && ACTIVITY_KINDS.some((kind) => kind.describe?.(call, session))
  // Saving a game leaves the dates of the lessons that show it.
  const isEdited = [lesson, ...listHeldActivities(db, lesson)].some(({ updatedAt }) => updatedAt > copy.createdAt)
  return isEdited && !isRunning ? undefined : copy.objectId
}

/** The stored lesson that the teacher presents on this copy. */
export function findOriginalOf({ db, now, user }: TeacherCall, copyId: string): string | undefined {
  const copy = readLesson(db, copyId)
  if (copy?.temporary) return copy.sourceLessonId
  const [session] = findRunningOfTeacher(db, user.id, now)
  const sql = 'SELECT lesson_id FROM delivered_lesson WHERE tracker_id = ? AND copy_id = ?'
  return session && db.value<string>(sql, session.trackerId, copyId)
}
