/*
 * Sends HTTP requests from the main process and follows redirects itself, so that cookies and
 * sign-in are looked up anew for each address. `request` and `download` both go through `fetch`:
 * the first reads the whole answer within one time limit, the second streams it into a file and
 * gives up only when nothing comes for a while. A demand for a password leaves `fetch` as
 * SignInWanted, which `request` can turn into a question to the user and another try. Cookies stay
 * in the browser's profile, read and written through BrowserCookies.
 */
import { createWriteStream, openAsBlob } from 'node:fs'
import { basename } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { BodyInit, Response } from 'undici'
import type { HttpRequest, HttpResponse } from '../../types.ts'
import { replaceFile } from '../replaceFile.ts'
import type { Net } from '../types.ts'
import type { SignIns } from '../windows/SignIns.ts'
import type { BrowserCookies } from './Cookies.ts'
import { SignInWanted } from './SignInWanted.ts'
import { systemFetch } from './systemFetch.ts'

/**
 * The first request isn't counted, so up to 21 are sent before `fetch` gives up.
 */
const mostRedirects = 20

/** What the network has swallowed gets no answer any more, while somebody waits for it. */
const patience = 20_000

/** A file may take as long as it needs, and be packed first, but not stop coming. */
export const SILENCE = 30_000

/** Requests of main, sent with the cookies of the browser profile. */
export class BrowserNet implements Net {
  private readonly cookies: BrowserCookies
  private readonly isOffline: () => boolean
  /**
   * `find` is also handed to `systemFetch` by itself, so it must work without its object.
   */
  private readonly signIns: Pick<SignIns, 'find' | 'askFor'>

  constructor(cookies: BrowserCookies, isOffline: () => boolean, signIns: Pick<SignIns, 'find' | 'askFor'>) {
    this.cookies = cookies
    this.isOffline = isOffline
    this.signIns = signIns
  }

  /**
   * Tries again after each sign-in that the user gives, until the answer comes, another error
   * occurs or the user declines. Each try gets a new time limit, so the time spent typing doesn't
   * count.
   */
  async request(request: HttpRequest): Promise<HttpResponse> {
    try {
      return await this.tryRequest(request)
    } catch (error) {
      const isSignedIn = error instanceof SignInWanted && request.asksUser && (await this.signIns.askFor(error))
      if (!isSignedIn) throw error
      return this.request(request)
    }
  }

  private async tryRequest(request: HttpRequest): Promise<HttpResponse> {
    // The limit spans all redirects and the reading of the body.
    const response = await this.fetch({ ...request, timeoutMs: request.timeoutMs ?? patience })
    const headers = Object.fromEntries(response.headers)
    return { status: response.status, headers, body: readBody(await response.text(), headers['content-type']) }
  }

  /** The place may depend on the name that the server suggests; gives the path of the file. */
  async download(
    url: string,
    place: string | ((suggestedName: string) => string),
    onProgress?: (share: number) => void,
  ): Promise<string> {
    const silence = new Silence()
    silence.begin()
    // The first count covers everything up to the headers, redirects included. It has to stop
    // here, as `counted` starts its own for the body.
    const response = await this.fetch({ url }, silence.signal).finally(() => silence.end())
    if (!response.ok || !response.body) throw new Error(`${url} can't be downloaded: status ${response.status}`)
    const file = typeof place === 'string' ? place : place(suggestedName(response))
    await replaceFile(file, (newFile) => pipeline(counted(response, silence, onProgress), createWriteStream(newFile)))
    return file
  }

  /**
   * Follows redirects by hand and returns the first answer that isn't one, whatever its status. A
   * 401 is returned like any other unless the request may ask the user.
   */
  private async fetch(
    request: HttpRequest,
    signal = request.timeoutMs === undefined ? null : AbortSignal.timeout(request.timeoutMs),
  ): Promise<Response> {
    const headers = new Headers(request.headers)
    let method = request.method ?? (hasBody(request) ? 'POST' : 'GET')
    // May add a content type to `headers`, so it has to come before the first sending.
    let body = await requestBody(request, headers)
    let url = request.url
    for (let step = 0; step <= mostRedirects; step++) {
      if (this.isOffline()) throw new Error('There is no connection to the network')
      // Read again at each step, as the last answer may have set some and the next address may get
      // others.
      const cookies = await this.cookies.header(url)
      if (cookies) headers.set('cookie', cookies)
      else headers.delete('cookie')
      const { origin } = new URL(url)
      const signIn = this.signIns.find(origin)
      // A copy, so that a sign-in found for this origin doesn't travel on to the next one. An
      // authorization that the caller has set goes first.
      const sent = new Headers(headers)
      if (signIn && !sent.has('authorization')) sent.set('authorization', signIn)
      // Each step by itself, for any of them may set cookies.
      const response = await systemFetch(
        url,
        { method, headers: [...sent], body, signal, redirect: 'manual' },
        this.signIns.find,
      )
      const wantsSignIn = response.status === 401 && /^basic\b/i.test(response.headers.get('www-authenticate') ?? '')
      if (wantsSignIn && request.asksUser) {
        await response.body?.cancel()
        throw new SignInWanted('server', origin, signIn)
      }
      // Kept before the redirect is followed, so that the next step already carries them.
      await this.cookies.keep(url, response.headers.getSetCookie())
      const goal = response.headers.get('location')
      if (!goal || response.status < 300 || response.status > 399) return response
      await response.body?.cancel()
      const next = new URL(goal, url)
      // Another scheme, host or port is another origin. The caller's authorization is dropped for
      // good then, even if a later step leads back.
      if (next.origin !== new URL(url).origin) {
        if (request.staysAtServer) throw new Error(`${request.url} leads to another server`)
        headers.delete('authorization')
      }
      url = next.href
      // A POST answered with 301 or 302 goes on as GET without a body, as does any method after
      // 303. 307 and 308 repeat method and body.
      if (response.status === 303 || (response.status < 303 && method === 'POST')) {
        method = 'GET'
        body = null
        headers.delete('content-type')
      }
    }
    throw new Error(`${request.url} leads from one address to the next without end`)
  }
}

/** Ends a request whose next piece doesn't come. */
class Silence {
  private readonly controller = new AbortController()
  readonly signal = this.controller.signal
  private timer: NodeJS.Timeout | undefined

  /**
   * Each `begin` needs an `end` before the next one; otherwise the earlier timer could no longer
   * be stopped and would abort a download that is still coming.
   */
  begin(): void {
    this.timer = setTimeout(() => this.controller.abort(new Error('The network has fallen silent')), SILENCE)
  }

  end(): void {
    clearTimeout(this.timer)
  }
}

/** A disk that is slow to write isn't the network's silence. */
async function* counted({ body, headers }: Response, silence: Silence, onProgress?: (share: number) => void) {
  // Without the header this is 0, and no progress is told.
  const size = Number(headers.get('content-length'))
  let received = 0
  silence.begin()
  try {
    for await (const piece of body!) {
      silence.end()
      received += piece.length
      // The size counts packed bytes but the pieces come unpacked: 250 received of 100 would be
      // 2.5, hence the limit of 1.
      if (size) onProgress?.(Math.min(1, received / size))
      yield piece
      silence.begin()
    }
  } finally {
    silence.end()
  }
}

/**
 * Prefers the encoded name, then the plain one, then the path of the address. That path comes
 * whole, as "/files/My film.mp4", so `place` must cope with slashes.
 */
function suggestedName({ headers, url }: Response): string {
  const disposition = headers.get('content-disposition') ?? ''
  const encoded = /filename\*=utf-8''([^;]+)/i.exec(disposition)?.[1]
  const plain = /filename="?([^";]+)/i.exec(disposition)?.[1]
  return decode(encoded) ?? plain ?? decode(new URL(url).pathname) ?? ''
}

/**
 * Text that isn't validly encoded, such as "100%.txt", comes back unchanged; undefined passes
 * through, so that the caller's `??` goes on.
 */
function decode(text: string | undefined): string | undefined {
  try {
    return text && decodeURIComponent(text)
  } catch {
    return text
  }
}

function hasBody({ json, form, body }: HttpRequest): boolean {
  return json !== undefined || form !== undefined || body !== undefined
}

/**
 * Of several kinds json wins over form, and form over body. A form gets no content type here,
 * because `fetch` has to add the boundary itself.
 */
async function requestBody({ json, form, body }: HttpRequest, headers: Headers): Promise<BodyInit | null> {
  if (json !== undefined) {
    if (!headers.has('content-type')) headers.set('content-type', 'application/json')
    return JSON.stringify(json)
  }
  if (!form) return (body as BodyInit | undefined) ?? null
  const { FormData } = await import('undici')
  const data = new FormData()
  for (const [name, value] of Object.entries(form)) {
    if (typeof value === 'string') data.append(name, value)
    else
      data.append(
        name,
        await openAsBlob(value.path, { type: value.contentType }),
        value.fileName ?? basename(value.path),
      )
  }
  return data
}

function readBody(text: string, contentType = ''): unknown {
  // Matches "application/json; charset=utf-8" and "application/problem+json", but not "text/html".
  if (!/[/+]json\b/i.test(contentType)) return text
  try {
    return JSON.parse(text)
  } catch {
    // An answer that only claims to be JSON is handed on as it came.
    return text
  }
}
