import { readCookie, removeCookie } from '#foundation/utils/cookies.ts'

/** The route that somebody wanted to see and had to sign in for. */
const REFERRER = 'referrer'

/** Loads the application anew for whoever has just signed in, where they were going or at home. */
export function gotoOrvanta(): void {
  const route = readCookie(REFERRER)?.replace(/^#?!?\/?/, '') ?? ''
  removeCookie(REFERRER)
  // The query stays: it may hold the language.
  history.replaceState(null, '', `${location.pathname}${location.search}#!/${route}`)
  location.reload()
}
