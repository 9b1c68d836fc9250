/*
 * Answers the requests that begin, describe and end a session. Signing in first proves the user by
 * password or device token and then opens the session, while signing out undoes what the browser
 * and the device hold. The access of each route decides who gets through to its answer, so the
 * answers themselves don't check it again.
 */
import { collaborationToken } from '../../auth/collaboration.ts'
import { endDeviceToken } from '../../auth/deviceTokens.ts'
import { deviceRecord, enter, leave } from '../../auth/enter.ts'
import { line } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { readDetails } from '../profile/records.ts'
import { forgetUser } from '../sessions/devices.ts'
import { noteSignedOut } from '../sessions/whoTeaches.ts'
import { checkCredentials } from './checkCredentials.ts'

/** Signing in and out, and who is signed in. */
export const accounts = resource({
  'POST /login/submit': {
    access: 'public',
    body: {
      userId: line,
      password: line.optional(),
      role: line.optional(),
      deviceId: line.optional(),
      deviceAccessToken: line.optional(),
    },
    answer: async (call) => {
      const { body } = call
      // A failed check throws, so enter runs for a proven user alone. It gets the body too, as the
      // role and the device matter there.
      return enter(call, await checkCredentials(call, body), body)
    },
  },
  'POST /login/user': {
    access: 'signed-in',
    // Without a display name the first and last names stand in, trimmed so that an empty one
    // leaves no space at the edge.
    answer: ({ db, user, session }) => ({
      id: user.id,
      userId: user.id,
      globalId: user.id,
      userLoginId: user.login,
      userName: user.login,
      displayName: readDetails(db, user.id).displayName || `${user.firstName} ${user.lastName}`.trim(),
      firstName: user.firstName,
      middleName: user.middleName,
      lastName: user.lastName,
      userType: user.type,
      permissions: user.permissions,
      userIsPublisher: user.userIsPublisher,
      isSocialLogin: false,
      userHash: '',
      collaborationToken: collaborationToken(session),
    }),
  },
  'POST /login/userDeviceToken': {
    access: 'signed-in',
    body: { deviceId: line },
    answer: (call) => deviceRecord(call, call.user, call.body),
  },
  'POST /login/keepSessionAlive': { access: 'session', answer: () => true },
  'POST /login/logout': {
    access: 'public',
    body: { deviceAccessToken: line.optional() },
    // Anybody may call this, even after the session has ended, so the token and the session may
    // both be missing.
    answer: (call) => {
      const { deviceAccessToken } = call.body
      if (deviceAccessToken) endDeviceToken(call.db, deviceAccessToken)
      forgetUser(call)
      leave(call)
      if (call.session) noteSignedOut(call, call.session)
    },
  },
  'POST /user/acceptTermsAndConditions': {
    access: 'session',
    // Open to a mere session: whoever still has to accept the terms is refused where "signed-in"
    // is asked for, and could never get past them.
    answer: ({ db, user, now }) => {
      db.run('UPDATE account SET terms_accepted_at = ? WHERE id = ?', now, user.id)
    },
  },
})
