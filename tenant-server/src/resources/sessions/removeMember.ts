import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { takeFromDevices } from './devices.ts'
import { addressOf, type Member, type SessionCall } from './records.ts'
import { tell, tellOfMembers } from './syncSession.ts'

/**
 * Takes a member's place away. Presenters hear of it at once. Of one who is away it goes to whoever comes next with that
 * name: a learner whose device has failed.
 */
export function removeMember(call: SessionCall, member: Member): void {
  const { sessionToken, userToken } = member
  if (!call.bus.isHeard(addressOf(member))) takeFromDevices(call.db, member)
  tell(call, addressOf(member), SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken })
  call.db.run('UPDATE class_session_member SET is_removed = 1 WHERE user_token = ?', userToken)
  call.bus.review(sessionToken)
  tellOfMembers(call, sessionToken)
}
