import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { collaborationToken } from '../../auth/collaboration.ts'
import { grantDeviceToken } from '../../auth/deviceTokens.ts'
import { closeSession, openSession, SESSION_COOKIE } from '../../auth/sessions.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { type Credentials, checkCredentials } from './checkCredentials.ts'

/** Signing in and out, and who is signed in. */
export const accounts = resource({
  'POST /login/submit': {
    access: 'public',
    body: { userId: 'text', password: 'text?', role: 'text?', deviceId: 'text?', deviceAccessToken: 'text?' },
    answer: async (call) => {
      const { db, body, now, newId, session, setCookie } = call
      const user = await checkCredentials(call, body)
      if (body.role === 'STAFF' && user.type !== 'STAFF') throw refusal(403, MESSAGE_KEYS.wrongRole)
      if (session) closeSession(db, session.token)
      setCookie(SESSION_COOKIE, openSession(db, user.id, newId(), now))
      if (!user.termsAccepted) throw refusal(403, MESSAGE_KEYS.termsNotAccepted)
      return { code: 'success.user.login', ...deviceRecord(user, body, call) }
    },
  },
  'POST /login/user': {
    access: 'signed-in',
    answer: ({ user, session }) => ({
      id: user.id,
      userId: user.id,
      globalId: user.id,
      userLoginId: user.login,
      userName: user.login,
      displayName: `${user.firstName} ${user.lastName}`.trim(),
      firstName: user.firstName,
      middleName: user.middleName,
      lastName: user.lastName,
      userType: user.type,
      permissions: user.permissions,
      userIsPublisher: false,
      isSocialLogin: false,
      userHash: '',
      collaborationToken: collaborationToken(session),
    }),
  },
  'POST /login/userDeviceToken': {
    access: 'signed-in',
    body: { deviceId: 'text' },
    answer: (call) => deviceRecord(call.user, call.body, call),
  },
  'POST /login/keepSessionAlive': { access: 'session', answer: () => true },
  'POST /login/logout': {
    access: 'public',
    answer: ({ db, session, setCookie }) => {
      if (session) closeSession(db, session.token)
      setCookie(SESSION_COOKIE, '', { maxAge: 0 })
    },
  },
  'POST /user/acceptTermsAndConditions': {
    access: 'session',
    answer: ({ db, user, now }) => {
      db.run('UPDATE account SET terms_accepted_at = ? WHERE id = ?', now, user.id)
    },
  },
})

/** What a device keeps to sign in later without the password; one that came with a token keeps that. */
function deviceRecord({ id, login }: User, { deviceId, deviceAccessToken }: Partial<Credentials>, { db, now }: Call) {
  if (!deviceId) return { userLoginId: login }
  return {
    userLoginId: login,
    deviceId,
    deviceAccessToken: deviceAccessToken || grantDeviceToken(db, id, deviceId, now),
  }
}
