/*
 * Works out whether the requested lesson is itself a stored one or a copy of one, and writes that
 * to the teacher's newest running session and its history. These writes share one db.together
 * call; binding the board, dropping a deleted lesson and syncing come after it. Without a lesson
 * id the same path empties the session's lesson fields.
 */
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { announceDelivery } from '../feed/announceDelivery.ts'
import { mayAttach } from '../feed/rights.ts'
import { bindBoard } from '../lessons/boards.ts'
import { findLessonEntry, isOwnTemporary, mayReadLesson, requireLesson } from '../lessons/rights.ts'
import { dropDeletedLesson } from './deletedLessons.ts'
import { findOriginalOf } from './presentedCopies.ts'
import { findRunning, findRunningOfTeacher, noteUse, renewDay, type SessionCall, type SessionRow } from './records.ts'
import { syncSession } from './syncSession.ts'
import { markLesson } from './temporaryLessons.ts'

/** Notes what the teacher's running session presents, if anything: for further devices, and in the class's history. */
export function presentLesson(call: Actor & SessionCall, lessonId: string | undefined): SessionRow {
  const { db, now, user } = call
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (!session) throw refusal(409, SESSION_REFUSALS.notActive)
  const shown = lessonId ? requireLesson(call, lessonId, 'read') : undefined
  const source = findLessonEntry(db, shown && findOriginalOf(call, shown.objectId))
  const original = mayReadLesson(call, source) ? source : undefined
  const isTemporary = !!shown && isOwnTemporary(call, shown)
  // A plain stored lesson gives no copy and is stored itself; a copy with a readable original
  // gives both. A temporary lesson without one is a copy with nothing stored, and a kept copy
  // whose original can't be read counts as stored.
  const copy = original || isTemporary ? shown : undefined
  const stored = copy ? original : shown
  const hasAnswers = !!shown && rightsOf(call, shown).answers
  db.together(() => {
    db.run(
      'UPDATE class_session SET lesson_id = ?, lesson_name = ?, temp_lesson_id = ?, has_answers = ? WHERE token = ?',
      stored?.objectId ?? null,
      stored?.name ?? null,
      copy?.objectId ?? null,
      Number(hasAnswers),
      session.token,
    )
    renewDay(db, session.token, now)
    if (isTemporary) markLesson(db, shown.objectId, { presentedTo: session.classId })
    // Leaves only the callback: the board and the session are still brought up to date.
    if (!stored) return
    noteUse(db, session.token)
    const isFirstTime = db.run(
      'INSERT OR IGNORE INTO delivered_lesson (tracker_id, lesson_id, name, delivered_at) VALUES (?, ?, ?, ?)',
      session.trackerId,
      stored.objectId,
      stored.name,
      now,
    )
    // Also runs when the insert was ignored, so presenting again replaces the earlier copy, or
    // clears it with null.
    const sql = 'UPDATE delivered_lesson SET copy_id = ? WHERE tracker_id = ? AND lesson_id = ?'
    db.run(sql, copy?.objectId ?? null, session.trackerId, stored.objectId)
    if (!isFirstTime) return
    const lesson = { id: stored.objectId, title: stored.name, isShareable: mayAttach(call, stored) }
    announceDelivery(call, { ...lesson, type: 'LESSON', classId: session.classId })
  })
  if (shown) bindBoard(call, shown.objectId)
  // Gets the row as read before the update, so its lesson fields still name what was presented
  // earlier.
  dropDeletedLesson(call, session)
  syncSession(call, session.token)
  return findRunning(db, session.token, now)!
}
