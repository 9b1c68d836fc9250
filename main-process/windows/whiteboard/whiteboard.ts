import { logService } from '#common/LogService.ts'
import { WHITEBOARD_HASH, whiteboardHashKey } from '#common/shell/BUILDER_ROUTES.ts'
import { beforeUsersClose } from '#common/shell/beforeUsersClose.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { windowUrl } from '#common/shell/windowUrl.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import type { Shell } from '../../shell.ts'
import { mayClose } from '../openWork.ts'
import { bridgeOptions } from '../orvanta/bridges.ts'
import { answers } from '../orvanta/WebAppWindows.ts'

export interface WhiteboardWindowService {
  /** Opens the window unseen, unless it is there. */
  open(hwrLanguage: string): Promise<void>
  /** Writes what is on it. False when that fails and the teacher stays with it. */
  mayClose(): Promise<boolean>
}

/** The whiteboard's window lives as long as the wheel: closed by the teacher, it is made anew. */
export function registerWhiteboard(shell: Shell): void {
  const { app, services, system, windows } = shell

  async function open(hwrLanguage: string): Promise<void> {
    const known = windows.get(WINDOW_ID.WHITEBOARD)
    if (known) return known.page.send('recognition-language', hwrLanguage)
    const window = await windows.open(WINDOW_ID.WHITEBOARD, windowUrl.offlineURL() + WHITEBOARD_HASH, {
      ...bridgeOptions(shell, 'whiteboard'),
      ...wheelDisplay(windows).workArea,
      title: 'Whiteboard',
      frame: false,
      skipTaskbar: true,
      hidden: true,
    })
    const { page } = window
    page.onLoaded(() => page.send('recognition-language', hwrLanguage))
    page.onNewWindow((url) => {
      // The user's browser gets no files of this computer; a window of ours shows a document or picture.
      if (url.startsWith('file:')) return 'allow'
      system.openExternal(url)
      return 'deny'
    })
    beforeUsersClose(shell, window, async () => {
      if (await mayClose(window)) window.close()
    })
    window.onClosed(() => {
      windows.shared.set(whiteboardHashKey, '')
      if (!app.flags.forceQuit) windows.get('wheel')?.page.send('whiteboard-closed')
    })
  }

  services.provide<WhiteboardWindowService>('whiteboard-window', ['shell'], () => ({
    open: (hwrLanguage) =>
      open(hwrLanguage).catch((error) => {
        // A quit in the meantime takes the windows away.
        if (!app.flags.forceQuit) logService.error('whiteboard -> open', error)
      }),
    mayClose: async () => {
      const window = windows.get(WINDOW_ID.WHITEBOARD)
      if (!window) return true
      if (await answers(window)) return mayClose(window)
      // It can ask nothing, and its working copy stays.
      window.close()
      return true
    },
  }))
}
