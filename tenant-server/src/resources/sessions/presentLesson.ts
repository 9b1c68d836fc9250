import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { findRunning, findRunningOfTeacher, type SessionCall, type SessionRow } from './records.ts'
import { syncSession } from './syncSession.ts'

interface Presenting {
  /** None when nothing is presented any more. */
  lessonId?: string
  /** The stored lesson of which the presented one is a copy. */
  sourceLessonId?: string
}

/** Notes what the teacher's running session presents: for further devices, and in the class's history. */
export function presentLesson(call: Actor & SessionCall, { lessonId, sourceLessonId }: Presenting): SessionRow {
  const { db, now, user } = call
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (!session) throw refusal(409, SESSION_REFUSALS.notActive)
  const shown = lessonId ? readLesson(call, lessonId) : undefined
  // Only a lesson that was made for one presentation is the teacher's own and lies in no folder.
  const temporary = shown?.place === null && shown.ownerId === user.id ? shown : undefined
  const stored = temporary ? (sourceLessonId ? readLesson(call, sourceLessonId) : undefined) : shown
  db.together(() => {
    db.run(
      'UPDATE class_session SET lesson_id = ?, lesson_name = ?, temp_lesson_id = ? WHERE token = ?',
      stored?.objectId ?? null,
      stored?.name ?? null,
      temporary?.objectId ?? null,
      session.token,
    )
    if (!stored) return
    db.run(
      'INSERT OR IGNORE INTO delivered_lesson (tracker_id, lesson_id, name, delivered_at) VALUES (?, ?, ?, ?)',
      session.trackerId,
      stored.objectId,
      stored.name,
      now,
    )
  })
  syncSession(call, session.token)
  return findRunning(db, session.token, now)!
}

function readLesson(call: Actor, id: string): Entry {
  const entry = requireRight(call, id, 'read')
  if (entry.objectType !== 'LESSON') throw refusal(403, MESSAGE_KEYS.accessDenied)
  return entry
}
