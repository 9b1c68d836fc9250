/*
 * Lets a page confirm that the collaboration token it holds belongs to the session of its request.
 */
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { collaborationToken } from '../../auth/collaboration.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'

export const collaboration = resource({
  /** A page proves its session before it works together with others. */
  'POST /collaboration/loginHandler': {
    access: 'signed-in',
    body: { collabToken: line },
    answer: ({ session, body }) => {
      // The token is worked out from the session and compared, so another user's valid token is
      // refused too.
      if (body.collabToken !== collaborationToken(session)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return true
    },
  },
})
