import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { addressOf, type Member, type SessionCall } from './records.ts'
import { tell } from './syncSession.ts'

/** Takes a member's place away, also that of one who is away just now. Presenters hear of it at once. */
export function removeMember(call: SessionCall, member: Member): void {
  const { sessionToken, userToken } = member
  tell(call, addressOf(member), SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken })
  call.db.run('UPDATE class_session_member SET is_removed = 1 WHERE user_token = ?', userToken)
  call.bus.review()
  tell(call, `${sessionToken}.presenter`, SESSION_MESSAGE_TYPES.USERS_UPDATED, { sessionToken })
}
