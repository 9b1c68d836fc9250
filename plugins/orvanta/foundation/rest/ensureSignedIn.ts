import { FetchClient } from './FetchClient.ts'
import { PageUser } from './PageUser.ts'

/**
 * For what the browser asks the school by itself, such as a picture, where nothing tells why it was refused: when the
 * user's sign-in has ended, they sign in over the page first.
 */
export async function ensureSignedIn(): Promise<void> {
  // A refusal is told by what is asked next.
  if (PageUser.id) await FetchClient.post('login/keepSessionAlive').catch(() => undefined)
}
