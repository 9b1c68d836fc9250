import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { findRunningOfClass, type SessionCall } from './records.ts'
import { tell } from './syncSession.ts'

/** The groups of a class have changed: its boards offer them, and its learners listen where cards for theirs are shown. */
export function tellGroups(call: SessionCall, classId: string): void {
  // Who has left a group hears it no longer.
  call.bus.review()
  for (const { token } of findRunningOfClass(call.db, classId, call.now))
    tell(call, token, SESSION_MESSAGE_TYPES.GROUPS_UPDATED, { sessionToken: token })
}
