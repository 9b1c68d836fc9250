import { FetchClient } from '../rest/FetchClient.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { UserStore } from './UserStore.ts'

const INTERVAL = 5 * 60_000
/** No class session lasts longer without its teacher. */
const LONGEST_ABSENCE = 12 * 60 * 60_000
const PRESSES = ['pointerdown', 'keydown']

/**
 * Keeps a sign-in from ending while it is needed, in mid-lesson or mid-sentence, though the page asks for nothing. One
 * that is left open on a board overnight lets it end: whoever comes in the morning would go on as this user.
 */
export function keepSignedIn(isNeeded: () => boolean = () => true): () => void {
  let lastPress = performance.now()
  const notePress = () => {
    lastPress = performance.now()
  }
  for (const press of PRESSES) addEventListener(press, notePress, true)
  const timer = setInterval(() => {
    const isLeft = performance.now() - lastPress > LONGEST_ABSENCE
    if (isLeft || !UserStore.actor() || !isNeeded()) return
    FetchClient.post('login/keepSessionAlive', {}, { care: 'background' }).catch((error) =>
      ErrorLog.warn('keepSignedIn', error),
    )
  }, INTERVAL)
  return () => {
    clearInterval(timer)
    for (const press of PRESSES) removeEventListener(press, notePress, true)
  }
}
