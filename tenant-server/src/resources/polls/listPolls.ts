import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { teachesClass } from '../classes/rights.ts'
import { findRunningOfTeacher, type SessionCall } from '../sessions/records.ts'
import { findOpenPoll, type PollRow, readPollCard, selectPolls } from './records.ts'
import { mayReadPoll } from './rights.ts'
import { toQuestion } from './toWire.ts'

type TeacherCall = SessionCall & { user: User }

/**
 * The polls that were asked on a lesson in a class, or without one; for no lesson, those of the running session. The
 * poll that runs comes along whatever its lesson, so that every presenting page can stop it.
 */
export function findPollsByLesson(call: TeacherCall, lessonId?: string, classId: string | null = null): PollRow[] {
  const { db, now, user } = call
  if (classId && !teachesClass(db, user.id, classId)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const [session] = findRunningOfTeacher(db, user.id, now)
  if (!lessonId) return selectPolls(call, 'poll.tracker_id = ?', session?.trackerId ?? null)
  const running = session?.classId === classId ? findOpenPoll(call, session.trackerId) : undefined
  // A mere OR, or a look by the class, would read all polls that the school has ever held.
  const where = 'id IN (SELECT id FROM poll WHERE lesson_id = ? AND +class_id IS ? UNION SELECT ?)'
  return selectPolls(call, where, lessonId, classId, running?.id ?? null).filter((poll) => mayReadPoll(db, user, poll))
}

/** For the teacher who held the session, and for those of its class. */
export function findPollsBySession(call: TeacherCall, trackerId: string): PollRow[] {
  const { db, user } = call
  const tracker = db.one<{ teacherId: string; classId: string | null }>(
    'SELECT teacher_id AS teacherId, class_id AS classId FROM session_tracker WHERE id = ?',
    trackerId,
  )
  const isOwn = tracker && (tracker.teacherId === user.id || teachesClass(db, user.id, tracker.classId))
  if (!isOwn) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return selectPolls(call, 'poll.tracker_id = ?', trackerId)
}

/** Cards may be screenshots, so a list has them only on request. */
export function toList({ db }: SessionCall, polls: readonly PollRow[], withCards = false) {
  return polls.map((poll) => ({
    ...toQuestion(poll),
    card: withCards ? readPollCard(db, poll.id) : undefined,
  }))
}
