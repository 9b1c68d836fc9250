import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { findUser } from '../../auth/users.ts'
import { endBoard } from '../lessons/boards.ts'
import { lessonAddress } from '../lessons/presence.ts'
import { awaitsAnswers, stopActivities } from './activities.ts'
import { dropDeletedLesson } from './deletedLessons.ts'
import {
  closeSession,
  dropAwaited,
  findExpired,
  LONGEST_SESSION,
  presentedIdOf,
  type SessionCall,
  type SessionRow,
} from './records.ts'
import { tell } from './syncSession.ts'
import { dropTemporaryLessons } from './temporaryLessons.ts'

/**
 * Ends a session with what runs in it; its pages hear of it before their channels close. Where the class `isTaughtOn` by a
 * colleague, its learners' pages join there.
 */
export function stopSession(call: SessionCall, session: SessionRow, { isTaughtOn = false } = {}): void {
  const { db, now, bus } = call
  const { token, trackerId, startedAt } = session
  db.together(() => {
    stopActivities(call, session)
    const endedAt = Math.min(now, startedAt! + LONGEST_SESSION)
    db.run('UPDATE session_tracker SET ended_at = ? WHERE id = ?', endedAt, trackerId)
    closeSession(db, token, awaitsAnswers(call, session))
    dropTemporaryLessons(call, session)
    dropDeletedLesson(call, session)
  })
  const [presented, user] = [presentedIdOf(session), findUser(db, session.teacherId)]
  // A page that still shows the lesson goes on without a class; it ends when the page is left.
  if (presented && user && !bus.isHeard(lessonAddress(presented))) endBoard({ db, now, bus, user }, presented)
  tell(call, token, SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken: token, isTaughtOn })
  bus.review(token, lessonAddress(''))
}

/**
 * Ends the sessions whose day is over. The server calls it every minute: a board that was left on overnight would else
 * show a code by which nobody can join.
 */
export function endExpired(call: SessionCall): void {
  dropAwaited(call.db, call.now)
  for (const expired of findExpired(call.db, call.now)) stopSession(call, expired)
}
