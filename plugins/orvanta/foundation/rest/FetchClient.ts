import { PROTOCOL } from '../constants/PROTOCOL.ts'
import { type Bridge, DesktopBridge } from '../hosts/DesktopBridge.ts'
import { mayShowPicture } from '../richText/addresses.ts'
import { askSchool, type Care, isSignedOut } from './askSchool.ts'
import { keepLanguage } from './keepLanguage.ts'
import { PageUser } from './PageUser.ts'
import type { RestEnvelope } from './RestEnvelope.ts'
import { fetchReply } from './request.ts'
import { takeStartAnswer } from './takeStartAnswer.ts'

export { PROTOCOL }

export interface FetchOptions {
  /** The body is a form, sent as it is. */
  isUpload?: boolean
  withoutGateway?: boolean
  care?: Care
  /** The body also names the application and its version. */
  appendDefaultProtocol?: boolean
}

type Answer<Data> = Promise<RestEnvelope<Data>>

/** The newer services' way to the back-end. Answers come whole; a refusal rejects with its first key. */
export class PageFetchClient {
  /** The address of the tenant's server inside the desktop shell; the empty text means the page's own host. */
  readonly hostname: string
  readonly gateway = 'fundara'
  readonly env: string
  readonly headers = { 'Content-Type': 'application/json; charset=UTF-8' }
  private readonly bridge: Pick<Bridge, 'getDesktopTenant' | 'isDesktopApp'>

  constructor(bridge: Pick<Bridge, 'getDesktopTenant' | 'isDesktopApp'> = DesktopBridge) {
    this.bridge = bridge
    this.hostname = bridge.getDesktopTenant()
    this.env = `${this.hostname}/${this.gateway}`
  }

  get<Data = unknown>(path: string, options?: FetchOptions): Answer<Data> {
    return this.factory('GET', path, undefined, options)
  }

  post<Data = unknown>(path: string, data?: object | null, options: FetchOptions = {}): Answer<Data> {
    const protocol = { sourceSystem: PROTOCOL.SOURCE.orvanta, sourceVersion: PROTOCOL.VERSION.v3 }
    const body = Array.isArray(data) ? data : { ...data, ...(options.appendDefaultProtocol ? protocol : {}) }
    return this.factory('POST', path, body, options)
  }

  upload<Data = unknown>(path: string, form: FormData, options?: FetchOptions): Answer<Data> {
    return this.factory('POST', path, form, { ...options, isUpload: true })
  }

  delete<Data = unknown>(path: string, data?: unknown, options?: FetchOptions): Answer<Data> {
    return this.factory('DELETE', path, data, options)
  }

  async factory<Data = unknown>(
    method: string,
    path: string,
    data?: unknown,
    options: FetchOptions = {},
  ): Answer<Data> {
    const { care } = options
    const base = options.withoutGateway ? this.hostname : this.env
    const url = path.startsWith('http') ? path : `${base}/${path}`
    const body = options.isUpload ? (data as FormData) : data ? JSON.stringify(data) : undefined
    const known = this.hostname ? undefined : takeStartAnswer(method, path)
    const reply =
      known ??
      (await askSchool({ method, url, body, care }, (headers) =>
        fetchReply(
          url,
          {
            method,
            mode: 'cors',
            credentials: 'include',
            body,
            ...(options.isUpload ? { cache: 'no-store', headers } : { headers: { ...this.headers, ...headers } }),
          },
          care,
        ),
      ))
    const { status, text, cause } = reply
    if (status === 0) throw cause
    if (status >= 500) throw 'GATEWAY_TIMEOUT'
    const answer = JSON.parse(text)
    if (status < 300) return answer

    // The shell sees to its own windows.
    const isLost = PageUser.isNeeded && !PageUser.id && isSignedOut(reply)
    if (isLost && !care && !this.bridge.isDesktopApp()) this.redirect()
    const keys: string[] = Array.isArray(answer?.errorMsgKeys) ? answer.errorMsgKeys : []
    throw keys[0] ?? answer?.error ?? 'Unknown Error'
  }

  /** Back to the start of the application, unless the page shows that already: it would load for ever. */
  redirect(): void {
    if (this.bridge.isDesktopApp() || /^#?!?\/?$/.test(location.hash)) return
    const root = location.pathname.split('/').find(Boolean)
    const home = location.hostname === 'localhost' || !root ? '/' : `/${root}/`
    location.assign(keepLanguage(location.origin + home))
  }

  /** The whole address of a back-end resource, also where it is wrapped as a style value: `url(…)`. */
  reconstitueUrl(address = ''): string {
    if (address.startsWith('url(')) return `url(${this.reconstitueUrl(address.slice(4, -1))})`
    if (!mayShowPicture(address)) return ''
    if (/^(https?|file|data):/.test(address)) return address
    return (address.startsWith(`/${this.gateway}`) ? this.hostname : this.env) + address
  }
}

export const FetchClient = new PageFetchClient()
