import { reloadPage } from '#foundation/routing/guardLeaving.ts'
import { REFERRER_COOKIE, Referrer } from '#foundation/routing/Referrer.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { readCookie, removeCookie } from '#foundation/utils/cookies.ts'

/** Loads the application anew for whoever has just signed in, where they were going or at their first page. */
export function gotoOrvanta(firstPage: string = ROUTES.HOME): void {
  const wanted = readCookie(REFERRER_COOKIE) || (history.state?.from?.pathname ?? Referrer.refused)
  const route = wanted?.replace(/^#?!?\/?/, '') ?? firstPage
  removeCookie(REFERRER_COOKIE)
  // The query stays: it may hold the language.
  history.replaceState(null, '', `${location.pathname}${location.search}#!/${route}`)
  reloadPage()
}
