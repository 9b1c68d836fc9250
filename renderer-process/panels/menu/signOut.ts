import { logService } from '#common/LogService.ts'
import { STORAGE } from '../../constants/STORAGE.ts'
import { authService } from '../../services/authService.ts'
import { cookies } from '../../services/cookies.ts'
import { tenantService } from '../../services/tenantService.ts'
import { userService } from '../../services/userService.ts'
import { backEndAddress } from '../../utils/backEndAddress.ts'
import { LocalStore } from '../../utils/LocalStore.ts'

/** Ends signed out on this computer, whether the school hears of it or not. */
export async function signOut(): Promise<void> {
  // Her tick isn't the next one's, who would be kept signed in by it.
  LocalStore.removeValue(STORAGE.REMEMBER_ME)
  try {
    await authService.logout()
  } catch (error) {
    logService.warn('signOut', error)
    authService.forgetDevice()
    userService.logout()
    // Else the school's pages would still open as this user.
    await cookies.clearSession(tenantService.tenant).catch(logFailure)
  }
  // Else a cloud or an outside provider would go on as her for whoever comes next.
  await cookies.clearOtherSites(backEndAddress(tenantService.tenant)).catch(logFailure)
}

function logFailure(error: unknown): void {
  logService.error('signOut -> cookies', error)
}
