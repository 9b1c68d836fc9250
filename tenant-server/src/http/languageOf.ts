import type { IncomingHttpHeaders } from 'node:http'

/** The language that a request asks for first, if it names one. */
export function languageOf(headers: IncomingHttpHeaders): string | undefined {
  return /^[a-z]{2,3}(-[a-z\d]+)*/i.exec(headers['accept-language'] ?? '')?.[0]
}
