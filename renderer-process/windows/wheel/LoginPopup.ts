/*
 * Passes a sign-in challenge from main to a pop-up and sends back the credentials, or null when
 * the teacher cancels or the pop-up can't be opened. All three endings meet in `answer`, which
 * compares ids with the one challenge held in `asked`.
 */
import { logService } from '#common/LogService.ts'
import type { Credentials } from '#common/shell/messages.ts'
import type { SignInChallenge } from '#host/types.ts'
import { host } from '../../host.ts'
import { SAMLLoginWindow } from '../samlLogin/SAMLLoginWindow.ts'

/** Asks the teacher in a pop-up when a window's page needs an HTTP sign-in, and gives main the answer. */
export class LoginPopup {
  /** The id of the sign-in that waits for the teacher. */
  private asked: string | undefined

  attach(): void {
    host.on('login-challenge', this.handleLoginPopupRequest)
    host.on('login-popup-answer', this.handleLoginPopupCallback)
    host.on('login-popup-cancel', this.handleLoginPopupCancel)
  }

  detach(): void {
    host.off('login-challenge', this.handleLoginPopupRequest)
    host.off('login-popup-answer', this.handleLoginPopupCallback)
    host.off('login-popup-cancel', this.handleLoginPopupCancel)
  }

  /**
   * An arrow function held in a field keeps `this` and stays the same function, which `detach`
   * needs to remove what `attach` added.
   */
  private readonly handleLoginPopupRequest = (challenge: SignInChallenge): void => {
    this.asked = challenge.id
    SAMLLoginWindow.show(challenge).catch((error) => {
      logService.error('LoginPopup -> the pop-up could not be opened', error)
      this.answer(challenge.id, null)
    })
  }

  private readonly handleLoginPopupCallback = (challengeId: string, credentials: Credentials): void =>
    this.answer(challengeId, credentials)

  private readonly handleLoginPopupCancel = (challengeId: string): void => this.answer(challengeId, null)

  private answer(challengeId: string, credentials: Credentials | null): void {
    // Lets one answer through per challenge: `asked` is cleared before the pop-up closes, so a
    // cancel that comes after the credentials no longer matches and sends nothing.
    if (challengeId !== this.asked) return
    this.asked = undefined
    void SAMLLoginWindow.close()
    host.send('login-challenge-answer', challengeId, credentials)
  }
}
