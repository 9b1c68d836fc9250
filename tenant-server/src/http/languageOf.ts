import type { IncomingHttpHeaders } from 'node:http'
import { LANGUAGE_COOKIE } from '../../contract/language.ts'
import { readCookies } from './cookies.ts'

/** The language of the page that asks, or else the browser's first, if a request names one. */
export function languageOf(headers: IncomingHttpHeaders): string | undefined {
  const asked = readCookies(headers.cookie).get(LANGUAGE_COOKIE) || headers['accept-language']
  return /^[a-z]{2,3}(-[a-z\d]+)*/i.exec(asked ?? '')?.[0]
}
