import { setTimeout as wait } from 'node:timers/promises'
import { logService } from '#common/LogService.ts'
import type { Messages } from '#common/shell/messages.ts'
import { windowUrl } from '#common/shell/windowUrl.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { Shell } from '../../shell.ts'
import { replaceWindow } from '../replaceWindow.ts'
import { bridgeOptions } from './bridges.ts'

const id = 'print'
const margin = 100
const pause = 2000

/** Shows a page of the local web application that is made for paper, and prints it once it is complete. */
export const PrintWindow = {
  /** `hash` is the page's route, such as "!/assessment-print/…"; it comes to the display of the window that opens it. */
  async handlePrint(shell: Shell, hash: string, opener: string, { alwaysOnTop = false } = {}): Promise<void> {
    const { windows } = shell
    const { screen } = windows
    const over = windows.get(opener)?.getBounds()
    const { workArea } = over ? screen.displayOf(over) : screen.primary()
    const options = {
      ...bridgeOptions(shell, 'offline'),
      title: 'Orvanta Print',
      x: workArea.x,
      y: workArea.y,
      width: workArea.width - margin,
      height: workArea.height - margin,
      frame: true,
      alwaysOnTop,
    }
    const window = await replaceWindow(shell, id, () => windows.open(id, `${windowUrl.offlineURL()}#${hash}`, options))
    if (!hash.includes('assessment-print')) return
    await printWhenReady(window, () => windows.get(id) === window)
  },
}

/** A page that never becomes complete is asked until the user closes the window. */
async function printWhenReady(window: HostWindow<Messages>, isOpen: () => boolean): Promise<void> {
  for (;;) {
    await wait(pause)
    if (!isOpen()) return
    try {
      if (!(await window.page.evaluate('window._printRenderReady === true'))) continue
      await window.page.print()
      window.close()
      return
    } catch (error) {
      // The page can't answer while it loads.
      logService.warn('PrintWindow -> printWhenReady', error)
    }
  }
}
