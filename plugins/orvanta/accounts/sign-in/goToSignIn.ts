import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'

/** Opens the sign-in for the account of a mail, also on a computer where a colleague is still signed in. */
export async function goToSignIn(role: 'teacher' | 'student'): Promise<void> {
  const route = `${ROUTES.LOGIN}/role=${role}`
  if (!UserStore.isAuthenticated()) return AppRouter.navigate(route)
  try {
    await UserContext.logout()
  } catch {
    showNotice({ type: 'error', text: lang.core.userDropdown.logOutFailed, timeout: 0 })
    return
  }
  history.replaceState(null, '', `#!/${route}`)
  location.reload()
}
