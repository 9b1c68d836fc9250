import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

const INTERVAL = 5 * 60_000

/** A page in a class session makes no request for long, and its sign-in would end in mid-lesson. The answer stops it. */
export function keepSignedIn(): () => void {
  const timer = setInterval(() => {
    if (!UserStore.isAuthenticated()) return
    FetchClient.post('login/keepSessionAlive', {}, { redirect: 'never' }).catch((error) =>
      ErrorLog.warn('keepSignedIn', error),
    )
  }, INTERVAL)
  return () => clearInterval(timer)
}
