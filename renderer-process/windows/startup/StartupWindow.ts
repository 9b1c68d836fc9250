import type { Shell } from '#main-process/shell.ts'
import { shellPageUrl } from '../../utils/shellPageUrl.ts'
import { hideWindow, showWindow } from '../../utils/windowUtils.ts'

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
