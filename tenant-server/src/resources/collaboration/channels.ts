import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { EVENT_BUS } from '../../../contract/paths.ts'
import { findCollaborator } from '../../auth/collaboration.ts'
import { channels } from '../../bus/channels.ts'
import { findMember } from '../sessions/records.ts'

export const collaborationChannels = channels({
  /** A connection brings no cookie, so a page proves here for whom it speaks: a user, or a member of a session. */
  [EVENT_BUS.login]: {
    send: (_, body) => isPlainObject(body),
    receive: ({ db, now, who }, { collaborationToken, userToken }) => {
      const found = typeof collaborationToken === 'string' ? findCollaborator(db, collaborationToken) : undefined
      if (found) {
        Object.assign(who, found)
        who.names.add(found.user.id)
      }
      const member = typeof userToken === 'string' ? findMember(db, userToken, now) : undefined
      if (member) {
        who.userTokens.add(member.userToken)
        who.names.add(member.userToken)
        if (member.studentId) who.names.add(member.studentId)
      }
    },
  },
  'chat.notify.:user': { hear: ({ who, params }) => who.user?.id === params.user },
})
