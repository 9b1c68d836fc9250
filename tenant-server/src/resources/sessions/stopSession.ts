import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { dropEndedBoards } from '../lessons/boards.ts'
import { lessonAddress } from '../lessons/presence.ts'
import { awaitsPollAnswers } from '../polls/runningPoll.ts'
import { stopActivities } from './activities.ts'
import { dropDeletedLesson } from './deletedLessons.ts'
import {
  closeSession,
  dropAwaited,
  findExpired,
  LONGEST_SESSION,
  type SessionCall,
  type SessionRow,
} from './records.ts'
import { tell, tellStudents } from './syncSession.ts'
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
    closeSession(db, token, awaitsPollAnswers(call, session))
    dropTemporaryLessons(call, session)
    dropDeletedLesson(call, session)
  })
  dropEndedBoards(call, session.teacherId)
  tell(call, token, SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken: token, isTaughtOn })
  tellStudents(call, session)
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
