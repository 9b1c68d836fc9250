import { lang } from '../locale/lang.ts'
import { showNotice } from '../notices/showNotice.ts'
import { Environment } from './Environment.ts'

let isTold = false

/**
 * Acts on a refusal's key that says that nobody is signed in. A page whose session has ended tells so and then goes home;
 * until then no other refusal takes the notice away. `leave` is the way of pages that never had a session.
 */
export function leaveEndedSession(key: string, leave: () => void): void {
  if (isTold) return
  if (key === 'NOT_LOGGED_IN') leave()
  if (key !== 'SESSION_INVALID') return
  isTold = true
  showNotice({
    type: 'warning',
    text: lang.core?.errors.invalidSession ?? key,
    timeout: 3000,
    onHidden: () => {
      isTold = false
      Environment.navigateToHomePage()
    },
  })
}
