import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { FetchClient } from './FetchClient.ts'
import { PageUser } from './PageUser.ts'

/**
 * For what the browser asks the school by itself, such as a picture, where nothing tells why it was refused: when the
 * user's sign-in has ended, they sign in over the page first. False when they don't.
 */
export async function ensureSignedIn(): Promise<boolean> {
  // The shell's own pages take their files from the computer, also without a network.
  if (!PageUser.id || location.protocol === 'file:') return true
  try {
    await FetchClient.post('login/keepSessionAlive')
    return true
  } catch (failure) {
    // Any other failure is told by what is asked next.
    return failure !== MESSAGE_KEYS.notLoggedIn && failure !== MESSAGE_KEYS.sessionInvalid
  }
}
