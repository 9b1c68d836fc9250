import type { User } from '../../auth/users.ts'
import type { SessionCall } from '../sessions/records.ts'
import { requirePoll } from './rights.ts'
import { stopPoll } from './runningPoll.ts'

/** Deletes polls with their answers and pictures, or none unless the caller is a teacher of each. */
export function deletePolls(call: SessionCall & { user: User }, pollIds: readonly string[]): void {
  const polls = pollIds.map((pollId) => requirePoll(call, pollId))
  call.db.together(() => {
    for (const { id, status, sessionToken, trackerId } of polls) {
      if (sessionToken && status !== 'STOPPED') stopPoll(call, { token: sessionToken, trackerId })
      call.db.run('DELETE FROM poll WHERE id = ?', id)
    }
  })
}
