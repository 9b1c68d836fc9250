import { z } from 'zod'
import { DEFAULT_PERMISSIONS } from '../../auth/defaultPermissions.ts'
import { enter } from '../../auth/enter.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { hashSecret, newSecret } from '../../auth/secrets.ts'
import { addUser, findUser, findUserByLogin, type UserType } from '../../auth/users.ts'
import { answer } from '../../http/envelope.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { askProvider, type Identity } from './askProvider.ts'

const KEY_LASTS = 30 * 60_000

/** Signing in at an outside provider, and the first account of whoever does so. */
export const signInProviders = resource({
  'POST /login/oauth/:provider/callback': {
    access: 'public',
    body: {
      code: z.string().max(4000),
      callbackUrl: z.string().max(2000).optional(),
      role: line.optional(),
      deviceId: line.optional(),
    },
    answer: async (call) => {
      const { db, body, params, settings } = call
      const { code, callbackUrl = '', role, deviceId } = body
      const guesses = new Guesses(call, 'provider sign-in')
      if (guesses.areUsedUp) throw refusal(403, 'security.login.userLocked')
      const provider = settings.signInProviders.find((one) => one.provider.toLowerCase() === params.provider)
      if (!provider) throw refusal(409, 'error.login.internal.error')
      const identity = await askProvider(provider, code, callbackUrl).catch((error: unknown) => {
        guesses.countFailure()
        throw error
      })

      const known = db.one<{ id: string }>(
        'SELECT account_id AS id FROM provider_identity WHERE provider = ? AND subject = ?',
        provider.provider,
        identity.subject,
      )
      const user = known && findUser(db, known.id)
      if (user) return enter(call, user, { role, deviceId })

      const type: UserType = role === 'STUDENT' ? 'STUDENT' : 'STAFF'
      if (!provider.newAccounts?.includes(type)) throw refusal(409, 'oauth.registration.disabled')
      const newcomer = {
        oAuthProviderId: provider.provider,
        registrationKey: keepNewcomer(call, provider.provider, type, identity),
        ...identity,
      }
      return answer(newcomer, { infoMsgKeys: ['success.oauth.new.user.proceed.to.registration'] })
    },
  },
  /** Who the person is stands in our own notes, not in the request. */
  'POST /register/oauth/submit': {
    access: 'public',
    body: { registrationKey: line, emailOptIn: z.boolean().optional(), deviceId: line.optional() },
    answer: (call) => {
      const { db, body, now, newId } = call
      const id = newId()
      const user = db.together(() => {
        const newcomer = takeNewcomer(call, body.registrationKey)
        const { provider, subject, type, email, firstName, lastName } = newcomer
        const login = email && !findUserByLogin(db, email) ? email : `${provider}-${subject}`
        addUser(db, {
          id,
          login,
          type,
          firstName,
          lastName,
          email: email ?? undefined,
          password: null,
          permissions: DEFAULT_PERMISSIONS[type],
          termsAcceptedAt: now,
        })
        db.run('UPDATE account SET email_opt_in = ? WHERE id = ?', body.emailOptIn ? 1 : 0, id)
        db.run('INSERT INTO provider_identity (provider, subject, account_id) VALUES (?, ?, ?)', provider, subject, id)
        return findUser(db, id)!
      })
      return enter(call, user, { deviceId: body.deviceId })
    },
  },
})

interface Newcomer extends Omit<Identity, 'email'> {
  provider: string
  type: UserType
  email: string | null
}

function keepNewcomer({ db, now }: Call, provider: string, type: UserType, identity: Identity): string {
  const key = newSecret()
  db.run(
    `INSERT INTO provider_newcomer (key, provider, subject, type, email, first_name, last_name, ends_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    hashSecret(key),
    provider,
    identity.subject,
    type,
    identity.email ?? null,
    identity.firstName,
    identity.lastName,
    now + KEY_LASTS,
  )
  return key
}

/** A key works once, and so does signing up. */
function takeNewcomer({ db, now }: Call, key: string): Newcomer {
  db.run('DELETE FROM provider_newcomer WHERE ends_at <= ?', now)
  const newcomer = db.one<Newcomer>(
    `SELECT provider, subject, type, email, first_name AS firstName, last_name AS lastName
     FROM provider_newcomer WHERE key = ?`,
    hashSecret(key),
  )
  if (!newcomer) throw refusal(400, 'error.registration.expired')
  db.run('DELETE FROM provider_newcomer WHERE provider = ? AND subject = ?', newcomer.provider, newcomer.subject)
  return newcomer
}
