import type { Messages } from '#common/shell/messages.ts'
import type { HostWindow } from '#host/main/types.ts'

/** Resolves when the window is gone, so that another can open under its id. */
export function closeWindow(window: HostWindow<Messages>): Promise<void> {
  return new Promise((resolve) => {
    window.onClosed(resolve)
    window.close()
  })
}
