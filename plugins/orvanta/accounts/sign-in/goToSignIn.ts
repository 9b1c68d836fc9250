import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { signOut } from './signOut.ts'

/** Opens the sign-in for the account of a mail, also on a computer where a colleague is still signed in. */
export async function goToSignIn(role: 'teacher' | 'student'): Promise<void> {
  const route = `${ROUTES.LOGIN}/role=${role}`
  if (!UserStore.isAuthenticated()) return AppRouter.navigate(route)
  await signOut(() => {
    history.replaceState(null, '', `#!/${route}`)
    location.reload()
  })
}
