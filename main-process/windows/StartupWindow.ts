import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { hideWindow, showWindow } from '#common/shell/windowUtils.ts'
import type { Shell } from '../shell.ts'

const id = 'startup'

/** The first-run pages; parked out of sight until one of them must be seen. */
export const StartupWindow = {
  async show({ messages, windows }: Shell): Promise<void> {
    if (windows.get(id)) return
    await windows.open(id, shellPageUrl('startup'), {
      kind: 'shell',
      title: 'Orvanta Desktop',
      width: 800,
      height: 500,
      center: true,
      frame: true,
    })
    hideWindow(id, windows)
    messages.on('startup-show', () => showWindow(id, windows))
  },

  close({ windows }: Shell): void {
    windows.get(id)?.close()
  },
}
