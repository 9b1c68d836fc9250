import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'

export const ECHO_TIME = 10_000

/** Looks after the teacher while changes wait for the server: tells when it stays silent, and guards the tab. */
export class EchoWatch {
  private timer: ReturnType<typeof setTimeout> | undefined
  private patience = ECHO_TIME
  private hideNotice: (() => void) | undefined
  private isHolding = false

  /** Something waits. */
  expect(): void {
    if (this.timer) return
    addEventListener('beforeunload', this.askFirst)
    this.timer = setTimeout(() => this.giveUp(), this.patience)
  }

  /** The server has answered, or nothing waits any more. */
  relax(): void {
    if (!this.isHolding) removeEventListener('beforeunload', this.askFirst)
    clearTimeout(this.timer)
    this.timer = undefined
    this.patience = ECHO_TIME
    this.hideNotice?.()
    this.hideNotice = undefined
  }

  /** Something that the server has refused is still on the page, and nowhere else. */
  hold(isHolding: boolean): void {
    this.isHolding = isHolding
    if (isHolding) addEventListener('beforeunload', this.askFirst)
    else if (!this.timer) removeEventListener('beforeunload', this.askFirst)
  }

  private giveUp(): void {
    // Then the user reads what to do already.
    if (!ConnectionManager.isSignedOut && !PageUser.isAsked)
      this.hideNotice ??= showNotice({ type: 'warning', text: lang.core.lostConnection.noInternetMsg, isLasting: true })
    // A long message on a slow line gets more time with each try.
    if (ConnectionManager.bus) this.patience *= 2
    ConnectionManager.drop()
    this.timer = undefined
    this.expect()
  }

  private readonly askFirst = (event: Event) => event.preventDefault()
}
