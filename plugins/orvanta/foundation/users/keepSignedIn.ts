import { FetchClient } from '../rest/FetchClient.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { UserStore } from './UserStore.ts'

const INTERVAL = 5 * 60_000

/** Keeps a sign-in from ending while it is needed, in mid-lesson or mid-sentence, though the page asks for nothing. */
export function keepSignedIn(isNeeded: () => boolean = () => true): () => void {
  const timer = setInterval(() => {
    if (!UserStore.actor() || !isNeeded()) return
    FetchClient.post('login/keepSessionAlive', {}, { care: 'background' }).catch((error) =>
      ErrorLog.warn('keepSignedIn', error),
    )
  }, INTERVAL)
  return () => clearInterval(timer)
}
