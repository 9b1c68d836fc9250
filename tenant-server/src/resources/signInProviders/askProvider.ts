import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { SignInProvider } from './SignInProvider.ts'

/** What a provider tells of somebody who has signed in there. */
export interface Identity {
  /** The person's id at the provider; it never changes. */
  subject: string
  email?: string
  /** An address of which the provider has made sure that it is this person's. */
  verifiedEmail?: string
  firstName: string
  lastName: string
}

const TIMEOUT = 10_000

/** Changes a provider's code for the identity of whoever was given it. */
export async function askProvider(
  { log }: Pick<Call, 'log'>,
  provider: SignInProvider,
  code: string,
  callbackUrl: string,
): Promise<Identity> {
  const ask = (url: string, request: RequestInit) =>
    askAt(url, request, (cause) => log.addSignInFailure(provider.provider, cause))
  const { clientKey, clientSecret, tokenUrl, profileUrl, tokenFields } = provider
  const token = await ask(tokenUrl, {
    method: 'POST',
    headers: { Accept: 'application/json' },
    body: new URLSearchParams({
      ...tokenFields,
      grant_type: 'authorization_code',
      code,
      redirect_uri: callbackUrl,
      client_id: clientKey,
      client_secret: clientSecret,
    }),
  })
  const profile = await ask(profileUrl, { headers: { Authorization: `Bearer ${token.access_token}` } })
  return readIdentity(profile, provider.provider)
}

/** Each provider has its own names for the same few facts. */
export function readIdentity(
  answer: Record<string, unknown>,
  provider: SignInProvider['provider'] = 'Google',
): Identity {
  const profile = isPlainObject(answer.data) ? answer.data : answer
  const read = (...fields: string[]) => fields.map((field) => profile[field]).find(Boolean)
  const subject = read('sub', 'id', 'objectId')
  if (!subject) throw refusal(401, MESSAGE_KEYS.badCredentials)
  const email = read('email', 'mail', 'userPrincipalName')
  return {
    subject: String(subject),
    email: email === undefined ? undefined : String(email),
    verifiedEmail: readVerifiedEmail(profile, provider),
    firstName: String(read('given_name', 'first_name', 'givenName') ?? ''),
    lastName: String(read('family_name', 'last_name', 'surname') ?? ''),
  }
}

/** Facebook tells only confirmed addresses. At Office 365 anybody can claim a `mail`, but a user's name needs its domain. */
function readVerifiedEmail(profile: Record<string, unknown>, provider: SignInProvider['provider']): string | undefined {
  const isVerified = provider === 'Facebook' || String(profile.email_verified) === 'true'
  const address = provider === 'Office365' ? profile.userPrincipalName : isVerified && profile.email
  return typeof address === 'string' ? address : undefined
}

/** A refusal means that the code was wrong; no answer at all is our trouble and the provider's. */
async function askAt(
  url: string,
  request: RequestInit,
  tell: (cause: unknown) => void,
): Promise<Record<string, unknown>> {
  const response = await fetch(url, { ...request, signal: AbortSignal.timeout(TIMEOUT) }).catch((error: Error) => {
    tell(error.cause ?? error)
    throw refusal(409, 'error.login.internal.error')
  })
  const answer: unknown = await response.json().catch(() => undefined)
  if (response.ok && isPlainObject(answer)) return answer
  tell(`status ${response.status} ${isPlainObject(answer) && typeof answer.error === 'string' ? answer.error : ''}`)
  throw response.status >= 500 ? refusal(409, 'error.login.internal.error') : refusal(401, MESSAGE_KEYS.badCredentials)
}
