import { host } from '../host.ts'
import { userService } from './userService.ts'

const PATIENCE = 20_000

/** With this the web application tells the shell how a page of the sign-in has ended. */
export const loginService = {
  onPasswordRestoreComplete: (): void => host.send('web-app-close', { type: 'password-reset' }),
  onSignUpComplete: (): void => host.send('web-app-close', { type: 'signup' }),

  /** The code is a text from the provider, or the record of a device token. */
  onOAuthLoginComplete: (code: unknown, error?: unknown): void =>
    host.send('provider-login-result', { code: readCode(code), error }),

  isAuthenticated: (): boolean => userService.isLoggedIn,

  /** The wheel knows how; while it is just loading, nobody answers. */
  signInAgain(): Promise<boolean> {
    const { events } = host.windows
    return new Promise((resolve) => {
      setTimeout(resolve, PATIENCE, false)
      events.once('sign-in-renewed', resolve)
      events.emit('sign-in-ended')
    })
  },
}

function readCode(code: unknown): unknown {
  if (code === null || code === undefined) return null
  if (typeof code === 'object') return (code as { data?: unknown }).data ?? code
  const text = String(code)
  try {
    return decodeURIComponent(text)
  } catch {
    // A "%" that encodes nothing belongs to the code itself.
    return text
  }
}
