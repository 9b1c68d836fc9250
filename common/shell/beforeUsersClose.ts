import type { HostWindow } from '#host/main/types.ts'
import type { Shell } from '#main-process/shell.ts'
import type { Messages } from './messages.ts'

/** The user's close of a window only begins what `ask` does; that closes it for good, or leaves it. */
export function beforeUsersClose({ app }: Pick<Shell, 'app'>, window: HostWindow<Messages>, ask: () => void): void {
  window.onClose(() => {
    if (app.flags.forceQuit) return true
    ask()
    return false
  })
}
