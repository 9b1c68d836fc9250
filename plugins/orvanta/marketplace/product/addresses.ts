/*
 * Builds in-app routes and sends a user to sign in, leaving the route to come back to in a cookie
 * written before the navigation.
 */
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { REFERRER_COOKIE } from '#foundation/routing/Referrer.ts'
import { writeCookie } from '#foundation/utils/cookies.ts'

export const productRoute = (productId = ''): string => `/product/itemId=${productId}`

export const profileAddress = (globalId = ''): string => `#!/public-profile/profile=${globalId}`

export function signInAndReturn(route: string): void {
  writeCookie(REFERRER_COOKIE, route)
  AppRouter.navigate('/login')
}
