/*
 * Connects a user's account at an outside provider by the OAuth authorization code flow and then
 * sends requests in that user's name. The user leaves with a sealed state, comes back with a code,
 * and the code is exchanged for tokens that are stored per source. Later requests read those
 * tokens at each call, renew them once after a 401 and store the result. Signing in with a code
 * takes the same exchange but hands the tokens to the caller instead of storing them.
 */
import { z } from 'zod'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { MESSAGE_KEYS, REST_ROOT } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import type { Call } from '../../../http/resource.ts'
import type { OutsideRequest } from '../../../outside/fetchOutside.ts'
import { readIdentity } from '../../signInProviders/askProvider.ts'
import { type AskCloud, CLOUD_APIS, type CloudApi } from './cloudApis.ts'
import { findConnection, renewConnection, saveConnection } from './connections.ts'
import type { CloudDrive } from './DriveSources.ts'
import { LIMITS, readAnswer, type UserCall } from './OutsideSource.ts'

const tokens = z.object({ access_token: z.string(), refresh_token: z.string().optional() })
type Tokens = z.infer<typeof tokens>

const GOOGLE_PROFILE = 'https://openidconnect.googleapis.com/v1/userinfo'
const STATE_LASTS = 15 * 60_000
export const LOST_TOKEN = 'error.invalid.oauthAccessToken'
/**
 * One message covers a missing connection, a refused code or renewal, and a renewed token that is
 * refused too.
 */
const lostToken = () => refusal(400, LOST_TOKEN)

/** What is no drive, but is connected like one. Its connections are kept under its `provider`. */
export interface OutsideService extends Omit<CloudDrive, 'provider'> {
  provider: string
  api: Pick<CloudApi, 'authorizeUrl' | 'authorizeQuery' | 'tokenUrl'>
}

type Registration = CloudDrive | OutsideService

/** A request or a job. */
export type Connecting = Pick<UserCall, 'db' | 'vault' | 'user' | 'fetchOutside'>

const apiOf = (drive: Registration) => ('api' in drive ? drive.api : CLOUD_APIS[drive.provider])
/**
 * The key of the stored connection. The sealed state holds `provider` itself, so the two may
 * differ for a cloud drive.
 */
const connectionOf = (drive: Registration) => ('api' in drive ? drive.provider : SOURCE_TYPES[drive.provider])

/** Where the user gives the school access. The state ties the answer to this user and this drive. */
export function authorizeAddress(call: UserCall, drive: Registration): string {
  const { authorizeUrl, authorizeQuery } = apiOf(drive)
  const state = call.vault.seal(JSON.stringify([call.user.id, drive.provider, call.now + STATE_LASTS]))
  // The provider's own parameters come first, so that they cannot replace the ones set here.
  const query = {
    ...authorizeQuery,
    response_type: 'code',
    client_id: drive.clientKey,
    redirect_uri: returnAddress(call),
    state,
  }
  return `${at(drive, authorizeUrl)}?${new URLSearchParams(query)}`
}

/** Takes the code that the provider has sent the user back with. */
export async function connectCloud(
  call: UserCall,
  drive: Registration,
  { code, state }: { code: string; state: string },
) {
  // An unreadable state yields an empty list, whose missing user id fails the first comparison. A
  // state is still taken at the very millisecond it ends.
  const [userId, provider, endsAt = 0] = readState(call, state)
  if (userId !== call.user.id || provider !== drive.provider || endsAt < call.now)
    throw refusal(403, MESSAGE_KEYS.accessDenied)
  // OAuth wants the same `redirect_uri` here as in the authorization request, hence the shared
  // `returnAddress`.
  const grant = { grant_type: 'authorization_code', code, redirect_uri: returnAddress(call) }
  // The exchange is awaited before anything is saved, so a refused code leaves an earlier
  // connection as it was.
  saveConnection(call, connectionOf(drive), await askForTokens(call, drive, grant))
}

/** Takes a code with which somebody signs in at Google and opens their drive in one go. */
export async function identifyAt(call: Call, drive: CloudDrive, code: string, callbackUrl: string) {
  const tokens = await askForTokens(call, drive, { grant_type: 'authorization_code', code, redirect_uri: callbackUrl })
  const request = { ...LIMITS.answer, headers: { Authorization: `Bearer ${tokens.access_token}` } }
  // The loose shape keeps every field of the profile for `readIdentity` to choose from.
  const profile = await readAnswer(await call.fetchOutside(at(drive, GOOGLE_PROFILE), request), z.looseObject({}))
  return { tokens, identity: readIdentity(profile) }
}

/** Asks with the user's token, and once more with a renewed one when that has run out. */
export function askerFor(call: Connecting, drive: Registration, limits: OutsideRequest = LIMITS.answer): AskCloud {
  const sourceType = connectionOf(drive)
  return async (address, request) => {
    // Authorization is spread last and wins over a header of the same name in the request, while
    // the request may override the limits.
    const send = ({ access_token }: Tokens) =>
      call.fetchOutside(at(drive, address), {
        ...limits,
        ...request,
        headers: { ...request?.headers, Authorization: `Bearer ${access_token}` },
      })
    const held = findConnection<Tokens>(call, sourceType)
    if (!held) throw lostToken()
    const first = await send(held)
    if (first.status !== 401) return first
    await first.bytes()
    if (!held.refresh_token) throw lostToken()
    // A renewal may bring no new refresh token, and then the held one stays: A1 and R1 with an
    // answer of only A2 become A2 and R1.
    const renewed = {
      ...held,
      ...(await askForTokens(call, drive, { grant_type: 'refresh_token', refresh_token: held.refresh_token })),
    }
    // Stored before the second attempt, so the new tokens are kept even if that request fails.
    renewConnection(call, sourceType, held, renewed)
    const second = await send(renewed)
    if (second.status === 401) throw lostToken()
    return second
  }
}

async function askForTokens(
  { fetchOutside }: Pick<Call, 'fetchOutside'>,
  drive: Registration,
  grant: Record<string, string>,
): Promise<Tokens> {
  const answer = await fetchOutside(at(drive, apiOf(drive).tokenUrl), {
    ...LIMITS.answer,
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: String(new URLSearchParams({ ...grant, client_id: drive.clientKey, client_secret: drive.clientSecret })),
  })
  // Only a refusal ends a connection, not a provider that is down.
  if (answer.status === 400 || answer.status === 401) throw lostToken()
  // Any other status than 200, such as 503, or an answer without an access token is refused as
  // unreachable, which leaves the stored connection alone.
  return readAnswer(answer, tokens)
}

/**
 * The cast checks nothing; `connectCloud` compares the values. Whatever cannot be unsealed, parsed
 * or spread ends as an empty list.
 */
function readState({ vault }: Call, state: string): [userId?: string, provider?: string, endsAt?: number] {
  try {
    return [...JSON.parse(vault.unseal(state))] as []
  } catch {
    return []
  }
}

const returnAddress = ({ origin }: Call) => `${origin}${REST_ROOT}/drive/connected`

/**
 * Swaps only scheme and host and keeps the path, so the profile is still asked for at /v1/userinfo
 * on the configured origin.
 */
const at = ({ origin }: Registration, address: string) =>
  origin ? address.replace(/^https:\/\/[^/]+/, origin) : address
