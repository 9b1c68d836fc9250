import { WINDOW_ID } from '#common/shell/windowId.ts'
import type { Shell } from '../../shell.ts'
import { LoginWindow } from './LoginWindow.ts'

/** What the wheel's page does with the sign-in pop-up. */
export type LoginWindowService = Pick<LoginWindow, 'show' | 'close'>

/** Has the wheel ask the user for the HTTP sign-ins of the windows' pages, one at a time. Only its page may answer. */
export function registerSignInChallenges(shell: Shell): void {
  const { messages, services, signIn, windows } = shell
  const popup = new LoginWindow(shell)
  services.provide<LoginWindowService>('login-window', ['shell'], () => ({
    show: (challenge) => popup.show(challenge),
    close: () => popup.close(),
  }))

  let isAsking = false
  let hidesWebApp = false
  signIn.on((challenge) => {
    const wheel = windows.get('wheel')
    if (!wheel) {
      signIn.cancel(challenge.id)
      return
    }
    isAsking = true
    const webApp = windows.get(WINDOW_ID.ORVANTA)
    hidesWebApp ||= webApp?.isVisible() ?? false
    webApp?.hide()
    wheel.page.send('login-challenge', challenge)
  })
  messages.on('login-challenge-answer', (sender, challengeId, credentials) => {
    if (sender.windowId !== 'wheel') return
    isAsking = false
    if (credentials) signIn.answer(challengeId, credentials.username, credentials.password)
    else signIn.cancel(challengeId)
    // The answer may have called up the next question.
    if (isAsking || !hidesWebApp) return
    hidesWebApp = false
    windows.get(WINDOW_ID.ORVANTA)?.show()
  })
}
