import type { IncomingHttpHeaders } from 'node:http'
import { readCookies } from '../http/cookies.ts'
import type { Call } from '../http/resource.ts'
import { hashSecret, newSecret } from './secrets.ts'

export const BROWSER_COOKIE = 'orvanta-device'
const YEAR = 365 * 86_400
/** Of each user. Shared computers and cleared cookies add up. */
const MOST_KNOWN = 50

/** The names that go out with the answers to these requests. */
const given = new WeakMap<IncomingHttpHeaders, string>()

/** The secret that tells this browser from others, if it has one. */
export const findBrowser = ({ headers }: Pick<Call, 'headers'>): string | undefined =>
  readCookies(headers.cookie).get(BROWSER_COOKIE) || given.get(headers)

/** Lets this browser keep its name for longer, or gives it one. */
export function nameBrowser(
  call: Pick<Call, 'headers' | 'setCookie'>,
  browser = findBrowser(call) ?? newSecret(),
): string {
  given.set(call.headers, browser)
  call.setCookie(BROWSER_COOKIE, browser, { maxAge: YEAR })
  return browser
}

/** What stands for this browser, if the user has proved the password in it before. */
export function findKnownBrowser(call: Pick<Call, 'db' | 'headers'>, userId: string): string | undefined {
  const name = hashSecret(findBrowser(call) ?? '')
  const sql = 'SELECT 1 FROM known_browser WHERE account_id = ? AND browser = ?'
  return call.db.one(sql, userId, name) ? name : undefined
}

/** Who was the first to prove a password in this browser. However many browsers somebody signs in to, it is one person. */
export function findOwner(call: Pick<Call, 'db' | 'headers'>): string | undefined {
  const sql = 'SELECT account_id FROM known_browser WHERE browser = ? ORDER BY seen_at LIMIT 1'
  return call.db.value<string>(sql, hashSecret(findBrowser(call) ?? ''))
}

export function rememberBrowser(call: Call, userId: string): void {
  const { db, now } = call
  if (findKnownBrowser(call, userId)) return
  const name = hashSecret(nameBrowser(call))
  db.together(() => {
    db.run('INSERT INTO known_browser (account_id, browser, seen_at) VALUES (?, ?, ?)', userId, name, now)
    db.run(
      `DELETE FROM known_browser WHERE account_id = ? AND browser IN (
         SELECT browser FROM known_browser WHERE account_id = ? ORDER BY seen_at DESC LIMIT -1 OFFSET ?)`,
      userId,
      userId,
      MOST_KNOWN,
    )
  })
}
