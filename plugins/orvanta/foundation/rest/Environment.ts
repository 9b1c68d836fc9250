import { namesFileServer } from '../richText/addresses.ts'
import { DEFAULT_BACKEND_URL, DEVICE_MANAGEMENT_SERVER_URL, EXTERNAL_SERVICES_PATTERNS } from './deployment.ts'
import { keepLanguage } from './keepLanguage.ts'

const GATEWAY = '/fundara'
const MOBILE_AGENTS = ['android', 'webos', 'iphone', 'ipad', 'ipod', 'blackberry', 'iemobile', 'opera mini']

/** What the environment reads of the page; there is none where the shell or a server loads this module. */
interface Page {
  location?: Pick<Location, 'hostname' | 'origin' | 'pathname' | 'search' | 'hash' | 'assign'>
  navigator?: { userAgent?: string }
  document?: { body: { className: string } }
  /** A hosting page may put this in front of every mapped address. */
  _forcePrefix?: string
}

export interface AddressedRequest {
  url?: string
  externalService?: boolean
}

/** Where the back-end is, and what kind of device the page runs on. */
export class PageEnvironment {
  /** The address of the back-end's host; the empty text means the page's own. */
  url = ''
  homePageUrl: string | undefined = '/'
  collaborationServerUrl = ''
  deviceManagementServerUrl = DEVICE_MANAGEMENT_SERVER_URL
  externalServicesPatterns: string[] = [...EXTERNAL_SERVICES_PATTERNS]
  defaultBackendUrl = DEFAULT_BACKEND_URL
  sockJSProtocols: string[] = []
  readonly mobile: boolean
  readonly supportsTouch: boolean
  readonly ios: boolean
  readonly android: boolean
  readonly win8: boolean
  readonly isIE: boolean
  private locale = ''
  private readonly page: Page

  constructor(page: Page) {
    const agent = page.navigator?.userAgent?.toLowerCase() ?? ''
    const isAny = (...names: string[]) => names.some((name) => agent.includes(name))
    this.page = page
    this.win8 = 'Windows' in page
    this.mobile = this.win8 || isAny(...MOBILE_AGENTS)
    this.ios = isAny('webos', 'iphone', 'ipad', 'ipod')
    this.android = isAny('android')
    this.isIE = isAny('msie', 'trident')
    this.supportsTouch = 'ontouchstart' in page
  }

  /** Turns the short path that services write into the address that the page must request. */
  mapUrl(request: AddressedRequest): void {
    const address = request.url ?? ''
    if (this.isExternal(address)) request.externalService = true
    else request.url = this.mapped(address)
  }

  normalizeUrl(address: string, withoutGateway = false): string {
    const url = this.getMappedURL(address)
    if (withoutGateway) return url.replace(GATEWAY, '')
    const prefix = this.page._forcePrefix
    return prefix !== undefined && !url.startsWith('http') ? prefix + url : url
  }

  getMappedURL(address = ''): string {
    return this.isExternal(address) ? address : this.mapped(address)
  }

  /** Rewrites the back-end addresses that stand between quotes in a text such as HTML. */
  regexMapUrls(text: string, base?: string): string {
    return text.replace(
      /(["'])(\/fundara.*?)["']/gs,
      (_, quote, path) => quote + (base ? base + path : this.getMappedURL(path)) + quote,
    )
  }

  /** An outside service must get neither our cookies nor our headers. */
  isExternal(address: string): boolean {
    const patterns = this.externalServicesPatterns
    return patterns.length > 0 && new RegExp(patterns.join('|'), 'i').test(address)
  }

  /** Whether a page at this address would share its origin with the application or the school. */
  isOwnAddress(address: string): boolean {
    const { origin, protocol } = new URL(address, location.href)
    const own = [location.href, this.url || location.href].map((one) => new URL(one, location.href).origin)
    return protocol === 'file:' || own.includes(origin)
  }

  getFundaraUrl(path: string): string {
    return `${this.url}${GATEWAY}/${path}`
  }

  getStudentUrl(student = false): string {
    return (this.url || this.page.location?.origin || '') + (student ? '/student' : '')
  }

  prefixExternalURL(address: string, base: string): string {
    return address && base && address.startsWith(GATEWAY) ? base + address : address
  }

  navigateToHomePage(): void {
    const { location } = this.page
    const target = this.homePageUrl ?? this.url
    // The shell's pages come from files: "/" would be the computer's disk, and an open lesson would be lost.
    if (location?.hostname || /^https?:/.test(target)) location?.assign(keepLanguage(target, location))
  }

  isRTL(): boolean {
    return this.page.document?.body.className.includes('rtl') ?? false
  }

  /** The interface language; with a value, it becomes that first. */
  language(value?: string): string {
    if (value) this.locale = value
    return this.locale
  }

  _getOrvantaUrl(path: string): string {
    const { origin = '', pathname = '' } = this.page.location ?? {}
    // The desktop shell's pages have the name of their file in the address.
    return origin + pathname.replace(/[^/]*$/, '') + path
  }

  private mapped(address: string): string {
    if (/^(https?:|file:\/\/|data:|blob:)/.test(address)) return namesFileServer(address) ? '' : address
    if (address.startsWith('/devicemanagement/device/')) return this.deviceManagementServerUrl + address
    if (this.url && address.startsWith(this.url) && !address.includes(GATEWAY)) {
      return this.url + GATEWAY + address.slice(this.url.length)
    }
    if (address.startsWith(GATEWAY)) return this.isBackendElsewhere() ? this.url + address : address
    if (!address.startsWith('/')) return this._getOrvantaUrl(address)
    return this.url + GATEWAY + address
  }

  /** Pages from a file, on a developer's machine or on a mobile device don't come from the back-end's host. */
  private isBackendElsewhere(): boolean {
    const host = this.page.location?.hostname ?? ''
    return host === '' || host === 'localhost' || this.mobile
  }
}

export const Environment = new PageEnvironment(globalThis as Page)

if (typeof XMLHttpRequest === 'function') mapRequestObjects(Environment, XMLHttpRequest.prototype)

/** Has the page's request objects ask for the mapped address, whoever uses them. */
export function mapRequestObjects(
  environment: PageEnvironment,
  requests: Pick<XMLHttpRequest, 'open'> & { withoutGateway?: boolean },
): void {
  const { open } = requests
  requests.open = function (this: typeof requests, method: string, address: string | URL, ...rest: unknown[]) {
    Reflect.apply(open, this, [method, environment.normalizeUrl(String(address), this.withoutGateway), ...rest])
  }
}
