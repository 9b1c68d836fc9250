import type { IncomingHttpHeaders } from 'node:http'
import { NOBODY, REQUEST_HEADERS } from '../../contract/paths.ts'
import type { User } from '../auth/users.ts'

/** Whether the page was opened for somebody who isn't signed in any more. It asks them to sign in again, and goes on. */
export function hasLostUser({ user, headers }: { user: User | null; headers: IncomingHttpHeaders }): boolean {
  const pageUser = headers[REQUEST_HEADERS.user.toLowerCase()]
  return !user && !!pageUser && pageUser !== NOBODY
}
