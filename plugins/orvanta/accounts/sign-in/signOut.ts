import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { leaveUnasked, mayCloseWindow } from '#foundation/routing/guardLeaving.ts'
import { UserContext } from '#foundation/users/UserContext.ts'

/** Signs out and goes on to another page. Whoever stays with unsaved work or a running activity stays signed in. */
export async function signOut(goOn: () => void): Promise<void> {
  if (!(await mayCloseWindow())) return
  try {
    await UserContext.logout()
  } catch {
    // On a shared computer somebody must know that they are still signed in.
    showNotice({ type: 'error', text: lang.core.userDropdown.logOutFailed, timeout: 0 })
    return
  }
  leaveUnasked(goOn)
}
