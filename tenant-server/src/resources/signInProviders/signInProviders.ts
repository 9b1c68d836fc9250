/*
 * Two public requests lead an outside provider's user into the school. The callback has
 * askProvider turn a code into an identity and hands it to enterAs. The submit request gets a
 * newcomer's details from takeNewcomer by registrationKey, then either reuses a known account or
 * adds a user with a provider_identity row, and ends in enter. Both pass deviceId along.
 */
import { z } from 'zod'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { enter } from '../../auth/enter.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { addUser, findUser, findUserByLogin, setEmailOptIn } from '../../auth/users.ts'
import { line } from '../../http/fields.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { signInProvidersOf } from '../authProviders/storedProviders.ts'
import { saveConnection } from '../drive/outside/connections.ts'
import { optIns, wantsEmailTips } from '../registration/signUpFields.ts'
import { askProvider } from './askProvider.ts'
import { enterAs, findKnownUser, takeNewcomer } from './enterAs.ts'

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
      const { body, params } = call
      const { code, callbackUrl = '', role, deviceId } = body
      const guesses = Guesses.at(call, 'provider sign-in')
      // Used-up guesses are refused before the wait and before askProvider, so such a call costs
      // no request to the provider.
      if (guesses.areUsedUp) throw refusal(403, 'security.login.userLocked')
      await guesses.waitForTurn()
      // Only the stored name is put in lower case: a provider called 'Google' is found under
      // "google" in the path, not under "Google".
      const provider = signInProvidersOf(call).find((one) => one.provider.toLowerCase() === params.provider)
      if (!provider) throw refusal(409, 'error.login.internal.error')
      const identity = await askProvider(call, provider, code, callbackUrl).catch((error: unknown) => {
        // Whoever tries again and again while the provider is down guesses nothing.
        if (error instanceof Refusal && error.status === 401) guesses.countFailure()
        throw error
      })
      return enterAs(call, provider, identity, { role, deviceId })
    },
  },
  /** Who the person is stands in our own notes, not in the request. */
  'POST /register/oauth/submit': {
    access: 'public',
    body: { registrationKey: line, emailOptIn: z.boolean().optional(), optIns, deviceId: line.optional() },
    answer: (call) => {
      const { db, body, now, newId } = call
      const id = newId()
      const user = db.together(() => {
        const newcomer = takeNewcomer(call, body.registrationKey)
        const { provider, subject, type, email, firstName, lastName, driveTokens } = newcomer
        // An import of classes may have made the account while its owner read the terms.
        const known = findKnownUser(db, provider, newcomer)
        if (known) {
          // The coalesce keeps an earlier acceptance date. The account is then read again, so that
          // enter gets the row as updated.
          db.run('UPDATE account SET terms_accepted_at = coalesce(terms_accepted_at, ?) WHERE id = ?', now, known.id)
          return findUser(db, known.id)!
        }
        // A free email becomes the login. If it is missing or taken, provider 'Google' and subject
        // 'noor-1' give 'Google-noor-1'.
        const login = email && !findUserByLogin(db, email) ? email : `${provider}-${subject}`
        addUser(db, {
          id,
          login,
          type,
          firstName,
          lastName,
          email: email ?? undefined,
          password: null,
          externallyAuthorized: true,
          termsAcceptedAt: now,
        })
        // An explicit false in emailOptIn counts as an answer; optIns is read only when the field
        // is absent.
        setEmailOptIn(db, id, body.emailOptIn ?? wantsEmailTips(body.optIns), now)
        db.run('INSERT INTO provider_identity (provider, subject, account_id) VALUES (?, ?, ?)', provider, subject, id)
        const user = findUser(db, id)!
        // The request is public, so the new user is put into the call before the connection is
        // saved for them.
        if (driveTokens)
          saveConnection({ ...call, user }, SOURCE_TYPES.GOOGLE_DRIVE, JSON.parse(call.vault.unseal(driveTokens)))
        return user
      })
      return enter(call, user, { deviceId: body.deviceId })
    },
  },
})
