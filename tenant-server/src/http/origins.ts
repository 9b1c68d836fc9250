import { REQUEST_HEADERS, SCHOOL_TIME } from '../../contract/paths.ts'

const LOOPBACK = new Set(['localhost', '127.0.0.1', '[::1]'])

/** What a request's origin may do: everything on our own page, everything with CORS on a named one, nothing else. */
export type OriginStanding = 'own' | 'allowed' | 'foreign'

/** Judges the `Origin` header. Programs send none and count as our own; this machine's loopback names are one place. */
export function judgeOrigin(
  origin: string | undefined,
  host: string | undefined,
  allowed: readonly string[],
): OriginStanding {
  if (origin === undefined) return 'own'
  if (allowed.includes(origin)) return 'allowed'
  const page = URL.canParse(origin) ? new URL(origin) : undefined
  if (!page || !host) return 'foreign'
  if (page.host === host) return 'own'
  const server = URL.canParse(`http://${host}`) ? new URL(`http://${host}`) : undefined
  const sameMachine = server && LOOPBACK.has(page.hostname) && LOOPBACK.has(server.hostname)
  return sameMachine && page.port === server.port ? 'allowed' : 'foreign'
}

/** Lets the pages of an allowed origin read our answers and send JSON with their cookies. */
export function corsHeaders(origin: string): Record<string, string> {
  return {
    'Access-Control-Allow-Origin': origin,
    'Access-Control-Allow-Credentials': 'true',
    'Access-Control-Allow-Headers': ['Content-Type', ...Object.values(REQUEST_HEADERS)].join(', '),
    'Access-Control-Expose-Headers': SCHOOL_TIME.header,
    'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE, HEAD, OPTIONS',
    'Access-Control-Max-Age': '600',
  }
}
