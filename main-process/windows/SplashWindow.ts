import { logService } from '#common/LogService.ts'
import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { firstPlace } from '#common/shell/wheel/firstPlace.ts'
import { onFirstLoad, WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
import type { Shell } from '../shell.ts'

const id = 'splash'

/** Shows the product's version while the wheel loads. */
export const SplashWindow = {
  async show(shell: Shell, filePath: string): Promise<void> {
    const { windows } = shell
    const wheel = await WheelWindow.init(shell, filePath)
    const loaded = new Promise<void>((resolve) => onFirstLoad(wheel, resolve))
    loaded.then(() => WheelWindow.show(windows, firstPlace(windows.screen.primary())))
    // It opens by way of the wheel's page, which would have to wait for it if it hadn't begun yet.
    wheel.page.onceNavigated(() => {
      windows
        .open(id, shellPageUrl('splash'), {
          kind: 'shell',
          title: 'Orvanta Desktop',
          width: 430,
          height: 250,
          center: true,
          frame: false,
          alwaysOnTop: true,
          skipTaskbar: true,
          backgroundColor: '#6b568e',
        })
        .then(() => loaded)
        .then(() => SplashWindow.close(shell))
        .catch((error) => logService.warn('SplashWindow -> show', error))
    })
  },

  close({ windows }: Shell): void {
    windows.get(id)?.close()
  },
}
