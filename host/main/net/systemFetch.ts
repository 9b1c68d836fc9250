import type { buildConnector, Dispatcher, RequestInit, Response } from 'undici'
import { createProxyFinder } from './findProxy.ts'
import { SignInWanted } from './SignInWanted.ts'
import { readSystemProxy } from './systemProxy.ts'

/** The library behind it is loaded at the first request, which a start needn't wait for. */
const library = () => import('undici')

/**
 * Each request has a connection of its own. One that is kept is closed by the school after some seconds, which a computer
 * that slept or was busy doesn't notice: its next request would fail, as if there were no school.
 */
const alone = { pipelining: 0 }

/**
 * Of a name with several addresses, the system gives each a quarter of a second to answer. That sorts out at once what
 * leads nowhere, but a computer that is busy just then, or far from its school, would find none.
 */
const patient = { autoSelectFamilyAttemptTimeout: 5000 }

/** What signs in at a server or proxy, as the value of its header. */
export type FindSignIn = (origin: string) => string | undefined

type Route = (url: string) => Promise<{ proxy?: string; by: (signIn?: string) => Dispatcher }>

let route: Promise<Route> | undefined

/** Like `fetch`, but as a browser does it: by the system's proxy, and trusting the certificates that the system trusts. */
export async function systemFetch(
  url: string,
  init: RequestInit,
  findSignIn: FindSignIn = () => undefined,
): Promise<Response> {
  const { fetch } = await library()
  let proxy: string | undefined
  let signIn: string | undefined
  try {
    route ??= createRoute()
    const way = await (await route)(url)
    proxy = way.proxy && new URL(way.proxy).origin
    signIn = proxy && findSignIn(proxy)
    return await fetch(url, { ...init, dispatcher: way.by(signIn) })
  } catch (error) {
    if (proxy && isSignInWanted(error)) throw new SignInWanted('proxy', proxy, signIn)
    // The computer may have gone from the school's network to another one, with another proxy or none.
    route = undefined
    throw explained(error)
  }
}

/** The library tells it by the words of an inner cause only. */
function isSignInWanted(error: unknown): boolean {
  const { message, cause } = Object(error) as Partial<Error>
  return String(message).includes('(407)') || (cause !== undefined && isSignInWanted(cause))
}

/** The library says only "fetch failed", and why in its cause. */
function explained(error: unknown): unknown {
  const cause = error instanceof Error && error.cause
  if (!(cause instanceof Error) || !('code' in cause)) return error
  return Object.assign(new Error(cause.message || String(cause.code), { cause }), { code: cause.code })
}

async function createRoute(): Promise<Route> {
  const [{ Agent, buildConnector, Pool, ProxyAgent }, { systemCertsAsync }, findProxy] = await Promise.all([
    library(),
    import('system-ca'),
    readSystemProxy().then(createProxyFinder),
  ])
  const ca = await systemCertsAsync({ includeNodeCertificates: true })
  const direct = new Agent({
    ...alone,
    connect: insisting(buildConnector({ ca }), buildConnector({ ca, ...patient })),
  })
  // Its connections to the proxy itself take over none of its options.
  const factory = (origin: string | URL, options: object) => new Pool(origin, { ...options, ...alone })
  const byProxy = new Map<string, Dispatcher>()
  return async (url) => {
    const uri = await findProxy(url)
    if (!uri) return { by: () => direct }
    const by = (token?: string) => {
      const key = `${uri} ${token}`
      const known =
        byProxy.get(key) ??
        new ProxyAgent({ factory, uri, token, proxyTunnel: false, requestTls: { ca }, proxyTls: { ca, ...patient } })
      byProxy.set(key, known)
      return known
    }
    return { proxy: uri, by }
  }
}

/** Connects the second way when the first has given an address up too early. */
function insisting(first: buildConnector.connector, second: buildConnector.connector): buildConnector.connector {
  return (options, done) =>
    first(options, (...result) => {
      const { errors = [] } = Object(result[0]) as { errors?: Array<{ code?: string }> }
      const isGivenUp = errors.some(({ code }) => code === 'ETIMEDOUT')
      if (isGivenUp) second(options, done)
      else done(...result)
    })
}
