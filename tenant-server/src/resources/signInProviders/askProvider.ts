import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { SignInProvider } from './SignInProvider.ts'

/** What a provider tells of somebody who has signed in there. */
export interface Identity {
  /** The person's id at the provider; it never changes. */
  subject: string
  email?: string
  firstName: string
  lastName: string
}

const TIMEOUT = 10_000

/** Changes a provider's code for the identity of whoever was given it. */
export async function askProvider(provider: SignInProvider, code: string, callbackUrl: string): Promise<Identity> {
  const { clientKey, clientSecret, tokenUrl, profileUrl } = provider
  const token = await ask(tokenUrl, {
    method: 'POST',
    headers: { Accept: 'application/json' },
    body: new URLSearchParams({
      grant_type: 'authorization_code',
      code,
      redirect_uri: callbackUrl,
      client_id: clientKey,
      client_secret: clientSecret,
    }),
  })
  return readIdentity(await ask(profileUrl, { headers: { Authorization: `Bearer ${token.access_token}` } }))
}

/** Each provider has its own names for the same few facts. */
export function readIdentity(answer: Record<string, unknown>): Identity {
  const profile = isPlainObject(answer.data) ? answer.data : answer
  const read = (...fields: string[]) => fields.map((field) => profile[field]).find(Boolean)
  const subject = read('sub', 'id', 'objectId')
  if (!subject) throw refusal(401, MESSAGE_KEYS.badCredentials)
  const email = read('email', 'mail', 'userPrincipalName')
  return {
    subject: String(subject),
    email: email === undefined ? undefined : String(email),
    firstName: String(read('given_name', 'first_name', 'givenName') ?? ''),
    lastName: String(read('family_name', 'last_name', 'surname') ?? ''),
  }
}

/** A refusal means that the code was wrong; no answer at all is our trouble and the provider's. */
async function ask(url: string, request: RequestInit): Promise<Record<string, unknown>> {
  const response = await fetch(url, { ...request, signal: AbortSignal.timeout(TIMEOUT) }).catch(() => {
    throw refusal(409, 'error.login.internal.error')
  })
  const answer: unknown = await response.json().catch(() => undefined)
  if (!response.ok || !isPlainObject(answer)) throw refusal(401, MESSAGE_KEYS.badCredentials)
  return answer
}
