/*
 * Checks every poll first, then in one db.together stops those still open and deletes them,
 * handing releaseActivities the activities found for each poll along with the deletion.
 */
import type { Actor } from '../drive/core/Entry.ts'
import { releaseActivities } from '../learningActivities/inLessons.ts'
import type { SessionCall } from '../sessions/records.ts'
import { findPolledActivities } from './records.ts'
import { requirePoll } from './rights.ts'
import { stopPoll } from './runningPoll.ts'

/** Deletes polls with their answers and pictures, or none unless the caller is a teacher of each. */
export function deletePolls(call: SessionCall & Actor, pollIds: readonly string[]): void {
  // requirePoll throws for a poll that the caller may not delete, so a refusal comes before the
  // first stop or deletion.
  const polls = pollIds.map((pollId) => requirePoll(call, pollId))
  const { db } = call
  db.together(() => {
    for (const { id, status, sessionToken, trackerId } of polls) {
      if (sessionToken && status !== 'STOPPED') stopPoll(call, { token: sessionToken, trackerId })
      releaseActivities(call, findPolledActivities(db, 'poll.id = ?', id), () =>
        db.run('DELETE FROM poll WHERE id = ?', id),
      )
    }
  })
}
