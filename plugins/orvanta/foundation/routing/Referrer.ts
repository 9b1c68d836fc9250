/** Shared by pages that sign a user in on the way to another page: while `redirecting`, only that page is shown. */
export const Referrer = {
  redirecting: false,
  pathname: '',
  /** The last page that a visitor was turned away from. */
  refused: undefined as string | undefined,
}

/** Holds the route that somebody wanted to see and had to sign in for. */
export const REFERRER_COOKIE = 'referrer'
