import { lang } from '../locale/lang.ts'
import { clearErrors, showNotice } from '../notices/showNotice.ts'
import type { User } from '../records/UserSchema.ts'
import { PageNotices } from '../rest/PageNotices.ts'
import { AppConfig } from '../users/AppConfig.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { isLocalMode } from './isLocalMode.ts'

/** Finds out who is signed in, at which school, and has the frame prepared for them. Nobody is, when that can't be told. */
export async function OrvantaUserLoader(prepareUser?: (user: User) => Promise<void>): Promise<User | null> {
  PageNotices.showTrying = () => showNotice({ type: 'warning', text: lang.core.errors.noConnection, isLasting: true })
  PageNotices.clearErrors = clearErrors
  try {
    if (!isLocalMode()) {
      await askForUser()
      await AppConfig.init(TenantStore.tenantConfig)
    }
    // Else a teacher whose school has a fault would seem to be signed out.
    if (UserStore.isUnknown) showNotice({ type: 'error', text: lang.core.errors.serverError, timeout: 0 })
    const { user } = UserStore
    if (user && UserStore.isAuthenticated()) await prepareUser?.(user)
    initializeUser(user)
    return user
  } catch (error) {
    ErrorLog.error('OrvantaUserLoader', error)
    return null
  }
}

let asked: Promise<unknown> | undefined

/** Asks the school who is signed in, and for its settings: once, and already while the page's language is chosen. */
export function askForUser(): Promise<unknown> {
  asked ??= isLocalMode() ? Promise.resolve() : Promise.all([UserStore.initialize(), TenantStore.initialize()])
  return asked
}

/** Marks the body with whether somebody is signed in. */
export function initializeUser(user: User | null): void {
  document.body.className += user?.id ? ' loggedin' : ' loggedout'
}
