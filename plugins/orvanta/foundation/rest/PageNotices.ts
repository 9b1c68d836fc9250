/**
 * What the clients tell on the page, handed in by the application. The desktop shell's services use the clients before
 * there is a page, and notices bring styles.
 */
export const PageNotices: {
  /** Says for as long as the page is trying that it does. */
  showTrying?: () => () => void
  clearErrors?: () => void
} = {}
