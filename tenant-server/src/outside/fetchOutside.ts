import { lookup } from 'node:dns'
import { once } from 'node:events'
import { type IncomingHttpHeaders, type IncomingMessage, request as requestPlain } from 'node:http'
import { request as requestSecure } from 'node:https'
import { isIP, type LookupFunction } from 'node:net'
import { buffer } from 'node:stream/consumers'
import ipaddr from 'ipaddr.js'
import { Refusal, refusal } from '../http/refusal.ts'

const MOST_REDIRECTS = 5
const REDIRECTS = [301, 302, 303, 307, 308]
/** What tells who asks for what. Others may be credentials. */
const OPEN_HEADERS = ['user-agent', 'accept', 'accept-language']

export const OUTSIDE_REFUSALS = {
  notAllowed: 'error.address.not.allowed',
  unreachable: 'error.address.unreachable',
  tooLarge: 'error.address.too.large',
} as const

export interface OutsideRequest {
  method?: string
  /** Only those that hold no credentials follow a redirect to another origin. */
  headers?: Record<string, string>
  body?: string | Buffer
  /** Milliseconds for all of it, the body too: 5 s by default. */
  timeout?: number
  /** Milliseconds until it begins to answer: as many by default. */
  patience?: number
  /** The bytes that the body may have: 1 MB by default. */
  limit?: number
  /** Hangs up before the body. */
  headersOnly?: boolean
}

/** Whatever its status. The body is read once: whole, or piece by piece. */
export interface OutsideAnswer {
  /** Where the redirects have led. */
  url: string
  status: number
  headers: IncomingHttpHeaders
  bytes: () => Promise<Buffer>
  pieces: AsyncIterable<Buffer>
}

export type FetchOutside = (address: string, request?: OutsideRequest) => Promise<OutsideAnswer>

/**
 * Fetches addresses that users name, without letting them reach into the school's own network: only the hosts named
 * here may be private or local. It fails with a refusal.
 */
export function outsideFetcher(privateHosts: readonly string[] = []): FetchOutside {
  return async (address, { timeout = 5000, patience = timeout, limit = 1024 * 1024, headersOnly, ...first } = {}) => {
    const signals = { whole: AbortSignal.timeout(timeout), beginning: AbortSignal.timeout(patience) }
    let url = toUrl(address)
    let sent: OutsideRequest = first
    for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
      const response = await ask(url, sent, privateHosts, signals)
      const { statusCode: status = 0, headers } = response
      const location = REDIRECTS.includes(status) ? headers.location : undefined
      if (location || headersOnly) response.destroy()
      if (!location) {
        const pieces = limited(response, limit)
        return { url: url.href, status, headers, pieces, bytes: () => buffer(pieces) }
      }
      const next = toUrl(location, url)
      if (next.origin !== url.origin) sent = { headers: onlyOpen(sent.headers) }
      else if (status < 307) sent = { headers: sent.headers }
      url = next
    }
    throw refusal(400, OUTSIDE_REFUSALS.unreachable)
  }
}

const onlyOpen = (headers: Record<string, string> = {}) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => OPEN_HEADERS.includes(name.toLowerCase())))

function toUrl(address: string, base?: URL): URL {
  const url = URL.canParse(address, base?.href) ? new URL(address, base) : undefined
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') throw refusal(400, OUTSIDE_REFUSALS.notAllowed)
  return url
}

async function ask(
  url: URL,
  sent: OutsideRequest,
  privateHosts: readonly string[],
  { whole, beginning }: Record<'whole' | 'beginning', AbortSignal>,
) {
  const host = url.hostname.replace(/^\[|\]$/g, '')
  const mayBePrivate = privateHosts.includes(host)
  // A number isn't looked up.
  if (!mayBePrivate && isIP(host) && !isPublic(host)) throw refusePrivate(host)
  const request = (url.protocol === 'https:' ? requestSecure : requestPlain)(url, {
    method: sent.method,
    headers: { 'User-Agent': 'Orvanta', 'Accept-Encoding': 'identity', ...sent.headers },
    lookup: mayBePrivate ? undefined : lookUpPublic,
    // A connection that is kept would be used again without a look at its address.
    agent: false,
    signal: whole,
  })
  try {
    const [response] = (await once(request.end(sent.body), 'response', { signal: beginning })) as [IncomingMessage]
    // Later errors reach whoever reads the body; for one that nobody reads they would end the server.
    request.on('error', () => {})
    return response.on('error', () => {})
  } catch (error) {
    request.on('error', () => {}).destroy()
    throw asRefusal(error)
  }
}

/** The connection goes to the very addresses that were judged, so a name can't change its mind in between. */
const lookUpPublic: LookupFunction = (name, options, done) =>
  lookup(name, { ...options, all: true }, (error, found) => {
    if (error) done(error, '')
    else if (!found.every(({ address }) => isPublic(address))) done(refusePrivate(name), '')
    else if (options.all) done(null, found)
    else done(null, found[0]?.address ?? '', found[0]?.family)
  })

const refusePrivate = (host: string) =>
  Object.assign(refusal(400, OUTSIDE_REFUSALS.notAllowed), { cause: `no --private-host names ${host}` })

function isPublic(address: string): boolean {
  const parsed = ipaddr.process(address)
  const isGlobal = parsed.kind() === 'ipv4' || parsed.match(ipaddr.parseCIDR('2000::/3'))
  return isGlobal && parsed.range() === 'unicast'
}

async function* limited(response: IncomingMessage, limit: number): AsyncIterable<Buffer> {
  let size = 0
  try {
    for await (const piece of response) {
      size += piece.length
      if (size > limit) throw refusal(400, OUTSIDE_REFUSALS.tooLarge)
      yield piece
    }
  } catch (error) {
    throw asRefusal(error)
  }
}

function asRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error
  return Object.assign(refusal(400, OUTSIDE_REFUSALS.unreachable), { cause: error })
}
