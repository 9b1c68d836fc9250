/*
 * Judges from a page's response headers whether it can be framed by a given origin. If any
 * frame-ancestors rule is found, those rules alone decide; otherwise X-Frame-Options does, and a
 * page with neither header is allowed.
 */
import type { OutsideAnswer } from '../../outside/fetchOutside.ts'

/** Whether a browser shows the page in a frame of a page of this origin. A policy outranks the older header. */
export function allowsFrame({ url, headers }: Pick<OutsideAnswer, 'url' | 'headers'>, origin: string): boolean {
  const isOwn = new URL(url).origin === origin
  const policies = String(headers['content-security-policy'] ?? '').toLowerCase()
  // Several policies can arrive in one header, joined by commas, so a rule may follow a comma as
  // well as a semicolon.
  const rules = Array.from(policies.matchAll(/(?:^|[;,])\s*frame-ancestors\b([^;,]*)/g), ([, sources = '']) => sources)
  if (rules.length > 0) {
    const admits = (source: string) => (source === "'self'" ? isOwn : matches(source, new URL(origin)))
    // Every policy must admit the origin, by any one of its sources. An empty list or 'none'
    // yields no host and so admits nobody.
    return rules.every((sources) => sources.trim().split(/\s+/).some(admits))
  }
  const options = String(headers['x-frame-options'] ?? '').toLowerCase()
  return !options.includes('deny') && (isOwn || !options.includes('sameorigin'))
}

function matches(source: string, { protocol, hostname, port }: URL): boolean {
  if (source === '*' || source === protocol) return true
  const [, scheme = protocol, host = '', wanted = ''] = /^(?:(\w+:)\/\/)?([\w*.-]+)(?::(\d+|\*))?/.exec(source) ?? []
  const isHost = host.startsWith('*') ? hostname.endsWith(host.slice(1)) : hostname === host
  // A source without a scheme takes the origin's, and an https origin also passes one written with
  // http. A URL's port is empty when it is the default, which fits a source that names none.
  return isHost && (scheme === protocol || protocol === 'https:') && (wanted === '*' || wanted === port)
}
