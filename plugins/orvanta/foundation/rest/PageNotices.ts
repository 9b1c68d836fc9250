/**
 * What the clients tell on the page, handed in by the application. The desktop shell's services use the clients before
 * there is a page, and notices bring styles.
 */
export const PageNotices: {
  /** Says for as long as the page is trying that it does. */
  showTrying?: () => () => void
  clearErrors?: () => void
  /** Hears of each request that somebody may wait for. */
  followWork?: (work: Promise<unknown>) => void
} = {}

let trying = 0
let hideNotice: (() => void) | undefined

/** Says that the page tries to reach the school, in one notice for all that are trying at the same time. */
export function showTrying(): () => void {
  trying += 1
  hideNotice ??= PageNotices.showTrying?.()
  return () => {
    trying -= 1
    if (trying > 0) return
    hideNotice?.()
    hideNotice = undefined
  }
}
