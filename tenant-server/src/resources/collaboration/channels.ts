/*
 * Decides what a connection may send and hear on the channels for working together. The login
 * message fills in `who`, which lasts beyond that message and is what the other channels compare
 * their address with. Until a login has found a user, nobody's news can be heard.
 */
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { EVENT_BUS } from '../../../contract/paths.ts'
import { findCollaborator } from '../../auth/collaboration.ts'
import type { User } from '../../auth/users.ts'
import { channels } from '../../bus/channels.ts'
import { findDevice } from '../sessions/devices.ts'
import { findMember } from '../sessions/records.ts'
import { isOwnPlace } from '../sessions/rights.ts'

export const collaborationChannels = channels({
  /** A connection brings no cookie, so a page proves here for whom it speaks: a user, or a member of a session. */
  [EVENT_BUS.login]: {
    send: (_, body) => isPlainObject(body),
    receive: ({ db, now, sessionIdle, who }, { collaborationToken, userToken }) => {
      // Tokens come from the page and may be of any type, so each is looked up only if it is text.
      const found =
        typeof collaborationToken === 'string' && findCollaborator(db, collaborationToken, now - sessionIdle)
      if (found) {
        // Has to come before isOwnPlace, which judges the place by the user and device in `who`.
        Object.assign(who, found)
        who.names.set(found.user.id, toSender(found.user))
      }
      const member = typeof userToken === 'string' && findMember(db, userToken, now)
      if (!member) return
      // The first device found stays, even if a later login names another place.
      if (typeof collaborationToken === 'string') who.device ??= findDevice(db, member, collaborationToken)
      if (!isOwnPlace(db, member, who)) return
      who.userTokens.add(member.userToken)
      const { userName, studentId } = member
      for (const id of [member.userToken, studentId]) {
        // A name that is known already is kept, so a signed-in user's full entry isn't replaced by
        // the shorter one of their place.
        if (id && !who.names.has(id)) who.names.set(id, { id, userId: id, userName, displayName: userName })
      }
    },
  },
  /** As `newsAddress` writes it. */
  'news.:user': { hear: ({ who, params }) => who.user?.id === params.user },
  'chat.notify.:user': { hear: ({ who, params }) => who.user?.id === params.user },
})

function toSender({ id, login, firstName, middleName, lastName }: User): Record<string, string> {
  // Trimmed, so that an empty first or last name leaves no stray space.
  const displayName = `${firstName} ${lastName}`.trim()
  return { id, userId: id, userName: login, displayName, fullName: displayName, firstName, middleName, lastName }
}
