import type { Protocol } from 'devtools-protocol'
import type { Cookie, CookieJar, CreateCookieOptions } from 'tough-cookie'
import type { DevToolsSession } from '../browser/DevTools.ts'
import type { Cookies } from '../types.ts'

/** The cookies of the browser profile: requests of main and the windows' pages share them. */
export class BrowserCookies implements Cookies {
  private readonly browser: () => DevToolsSession

  constructor(browser: () => DevToolsSession) {
    this.browser = browser
  }

  async get(url: string): Promise<Array<{ name: string; value: string }>> {
    const cookies = await (await this.jar()).getCookies(url)
    return cookies.map(({ key, value }) => ({ name: key, value }))
  }

  /** As a request to this address carries them. */
  async header(url: string): Promise<string> {
    return (await this.jar()).getCookieString(url)
  }

  /** Keeps what an answer from this address sets, by the rules that hold for pages too. */
  async keep(url: string, setCookies: string[]): Promise<void> {
    const { CookieJar } = await cookieRules()
    const jar = new CookieJar()
    const kept = await Promise.all(setCookies.map((line) => jar.setCookie(line, url, { ignoreError: true })))
    const cookies = kept.filter((cookie) => cookie !== undefined).map(toBrowser)
    if (cookies.length > 0) await this.browser().send('Storage.setCookies', { cookies })
  }

  async clearSession(url: string): Promise<void> {
    const cookies = await (await this.jar()).getCookies(url)
    await this.end(cookies.filter((cookie) => cookie.expiryTime() === Infinity).map(toBrowser))
  }

  async clearOtherSites(url: string): Promise<void> {
    const site = `.${new URL(url).hostname}`
    const { Cookie } = await cookieRules()
    const { cookies } = await this.browser().send('Storage.getCookies')
    const others = cookies.filter(({ domain }) => !site.endsWith(`.${domain.replace(/^\./, '')}`))
    // A site may also keep some for each site that shows it.
    await this.end(
      others.map((cookie) => ({ ...toBrowser(new Cookie(fromBrowser(cookie))), partitionKey: cookie.partitionKey })),
    )
  }

  private async end(cookies: Protocol.Network.CookieParam[]): Promise<void> {
    if (cookies.length === 0) return
    const ended = cookies.map((cookie) => ({ ...cookie, expires: 1 }))
    await this.browser().send('Storage.setCookies', { cookies: ended })
  }

  private async jar(): Promise<CookieJar> {
    const { Cookie, CookieJar } = await cookieRules()
    const { cookies } = await this.browser().send('Storage.getCookies')
    const jar = new CookieJar(undefined, { rejectPublicSuffixes: false, looseMode: true })
    await Promise.all(cookies.map((cookie) => jar.store.putCookie(new Cookie(fromBrowser(cookie)))))
    return jar
  }
}

/** Loaded at the first request: the library brings a long list of domains, which a start needn't wait for. */
const cookieRules = () => import('tough-cookie')

function fromBrowser(cookie: Protocol.Network.Cookie): CreateCookieOptions {
  return {
    key: cookie.name,
    value: cookie.value,
    domain: cookie.domain.replace(/^\./, ''),
    hostOnly: !cookie.domain.startsWith('.'),
    path: cookie.path,
    expires: cookie.session ? 'Infinity' : new Date(cookie.expires * 1000),
    httpOnly: cookie.httpOnly,
    secure: cookie.secure,
    sameSite: cookie.sameSite?.toLowerCase(),
  }
}

function toBrowser(cookie: Cookie): Protocol.Network.CookieParam {
  const domain = cookie.domain ?? ''
  const expiry = cookie.expiryTime()
  const sameSite = sameSites[cookie.sameSite ?? '']
  return {
    name: cookie.key,
    value: cookie.value,
    // A cookie without a domain belongs to the very host of its address.
    ...(cookie.hostOnly ? { url: `${cookie.secure ? 'https' : 'http'}://${domain}${cookie.path}` } : { domain }),
    path: cookie.path ?? '/',
    secure: cookie.secure,
    httpOnly: cookie.httpOnly,
    ...(sameSite ? { sameSite } : {}),
    // A server ends a cookie by giving it no time, which is "-Infinity" here; the browser takes any past time for it.
    ...(expiry === undefined || expiry === Infinity ? {} : { expires: Math.max(1, expiry / 1000) }),
  }
}

const sameSites: Record<string, Protocol.Network.CookieSameSite> = { strict: 'Strict', lax: 'Lax', none: 'None' }
