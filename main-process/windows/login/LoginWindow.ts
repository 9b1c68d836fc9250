/*
 * Opens the one pop-up for an HTTP sign-in and tells the wheel when the user has closed it. What
 * `shown` holds tells the two ways of closing apart: `close()` empties it first, while the user's
 * own closing finds it still set.
 */
import type { Messages } from '#common/shell/messages.ts'
import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { SignInChallenge } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import { closeWindow } from '../closeWindow.ts'

const id = 'login'
const size = { width: 350, height: 300 }

/** The pop-up that asks for the user name and password of one HTTP sign-in. */
export class LoginWindow {
  private readonly windows: Shell['windows']
  private shown: HostWindow<Messages> | undefined
  private closing = Promise.resolve()

  constructor({ windows }: Pick<Shell, 'windows'>) {
    this.windows = windows
  }

  async show(challenge: SignInChallenge): Promise<void> {
    // A challenge that follows at once would otherwise find the old window still under this id and
    // return without asking.
    await this.closing
    if (this.windows.get(id)) return
    const { origin, realm } = challenge
    const address = `${shellPageUrl('samlLogin')}?${new URLSearchParams({ id: challenge.id, origin, realm })}`
    const window = await this.windows.open(id, address, {
      ...size,
      kind: 'shell',
      title: 'Login',
      center: true,
      frame: false,
      alwaysOnTop: true,
      shape: [{ rect: { x: 0, y: 0, ...size }, radius: 18 }],
    })
    this.shown = window
    // Whoever closes the window itself doesn't want to sign in.
    window.onClosed(() => {
      if (this.shown === window) this.windows.get('wheel')?.page.send('login-popup-cancel', challenge.id)
    })
  }

  close(): void {
    const window = this.shown
    // Emptied before the window goes, or `onClosed` would send `login-popup-cancel` for a sign-in
    // that nobody has refused.
    this.shown = undefined
    if (window) this.closing = closeWindow(window)
  }
}
