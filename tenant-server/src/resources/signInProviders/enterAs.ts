import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { WEB_ROOT } from '../../../contract/paths.ts'
import { type Entrance, enter } from '../../auth/enter.ts'
import { hashSecret, newSecret } from '../../auth/secrets.ts'
import type { Session } from '../../auth/sessions.ts'
import { findUser, type User, type UserType } from '../../auth/users.ts'
import { answer } from '../../http/envelope.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { asSchool } from '../../work/workingFor.ts'
import type { Identity } from './askProvider.ts'
import type { SignInProvider } from './SignInProvider.ts'

const KEY_LASTS = 30 * 60_000
const { EXISTING_USER_LOGGED_IN, NEW_USER } = GOOGLE_DRIVE_APP_CONSTANTS

/** Signs in whom a provider has vouched for, or gives a newcomer the key to sign up with. */
export function enterAs(
  call: Call & { session: Session | null },
  { provider, newAccounts }: Pick<SignInProvider, 'provider' | 'newAccounts'>,
  identity: Identity,
  entrance: Entrance,
  driveTokens?: object,
) {
  const user = findKnownUser(call.db, provider, identity)
  if (user) {
    const entered = { ...enter(call, user, entrance), redirectUrl: `${WEB_ROOT}#!/` }
    return answer(entered, { infoMsgKeys: [EXISTING_USER_LOGGED_IN] })
  }

  const type: UserType = entrance.role === 'STUDENT' ? 'STUDENT' : 'STAFF'
  if (!newAccounts?.includes(type) || hasPasswordHere(call.db, identity)) {
    const hasPassword = mustUsePassword(call, provider, identity)
    throw refusal(409, hasPassword ? 'oauth.account.has.password' : 'oauth.registration.disabled')
  }
  const newcomer = {
    oAuthProviderId: provider,
    registrationKey: keepNewcomer(call, provider, type, identity, driveTokens),
    ...identity,
  }
  return answer(newcomer, { infoMsgKeys: [NEW_USER] })
}

type Proof = Pick<Identity, 'subject' | 'verifiedEmail'>

/** An account that is to sign in outside is linked at its first sign-in there. */
export function findKnownUser(db: Store, provider: string, identity: Proof): User | undefined {
  const sql = 'SELECT account_id FROM provider_identity WHERE provider = ? AND subject = ?'
  const id = db.value<string>(sql, provider, identity.subject) ?? linkByAddress(db, provider, identity)
  return id ? findUser(db, id) : undefined
}

/** Only by an address that no other account has, and never to a second person at the same provider. */
function linkByAddress(db: Store, provider: string, { subject, verifiedEmail }: Proof): string | undefined {
  const [account, another] = db.all<{ id: string; waits: number }>(
    `SELECT id, is_external AND NOT EXISTS (
       SELECT 1 FROM provider_identity WHERE provider = ? AND account_id = account.id) AS waits
     FROM account WHERE email = ?`,
    provider,
    verifiedEmail || null,
  )
  if (!account?.waits || another) return undefined
  const sql = 'INSERT INTO provider_identity (provider, subject, account_id) VALUES (?, ?, ?)'
  asSchool(() => db.run(sql, provider, subject, account.id))
  return account.id
}

/**
 * Whether somebody whom a provider's sign-in leads to no account has one with a password. Told only to whom the provider
 * has vouched for the address, and to the operator.
 */
export function mustUsePassword({ db, log }: Call, provider: string, identity: Proof): boolean {
  const hasPassword = hasPasswordHere(db, identity)
  const reason = hasPassword ? 'signs in by a password here' : 'has no account that signs in there'
  log.addSignInFailure(provider, `"${identity.verifiedEmail || identity.subject}" ${reason}`)
  return hasPassword
}

function hasPasswordHere(db: Store, { verifiedEmail }: Proof): boolean {
  const sql = 'SELECT 1 FROM account WHERE email = ? AND is_active AND NOT is_external AND password IS NOT NULL'
  return db.one(sql, verifiedEmail || null) !== undefined
}

interface Newcomer extends Omit<Identity, 'email'> {
  provider: string
  type: UserType
  email: string | null
  /** Sealed. Only of those who come from their Google drive. */
  driveTokens: string | null
}

function keepNewcomer(
  { db, vault, now }: Call,
  provider: string,
  type: UserType,
  identity: Identity,
  driveTokens?: object,
): string {
  const key = newSecret()
  db.save(
    `INSERT INTO provider_newcomer (key, provider, subject, type, email, first_name, last_name, ends_at, drive_tokens)
     VALUES (@hashedKey, @provider, @subject, @type, @email, @firstName, @lastName, @endsAt, @sealed)`,
    {
      ...{ ...identity, provider, type, hashedKey: hashSecret(key), endsAt: now + KEY_LASTS },
      email: identity.email ?? null,
      sealed: driveTokens ? vault.seal(JSON.stringify(driveTokens)) : null,
    },
  )
  return key
}

/** A key works once, and so does signing up. */
export function takeNewcomer({ db, now }: Call, key: string): Newcomer {
  db.run('DELETE FROM provider_newcomer WHERE ends_at <= ?', now)
  const newcomer = db.one<Newcomer>(
    `SELECT provider, subject, type, email, first_name AS firstName, last_name AS lastName, drive_tokens AS driveTokens
     FROM provider_newcomer WHERE key = ?`,
    hashSecret(key),
  )
  if (!newcomer) throw refusal(400, 'error.registration.expired')
  db.run('DELETE FROM provider_newcomer WHERE provider = ? AND subject = ?', newcomer.provider, newcomer.subject)
  return newcomer
}
