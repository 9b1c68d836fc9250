/*
 * Opens the small splash window first and only then sets up the wheel. When the wheel has loaded
 * for the first time, the splash closes and the wheel appears at its first place on the primary
 * display.
 */
import type { Shell } from '#main-process/shell.ts'
import { shellPageUrl } from '../../utils/shellPageUrl.ts'
import { firstPlace } from '../wheel/firstPlace.ts'
import { onFirstLoad, WheelWindow } from '../wheel/WheelWindow.ts'

const id = 'splash'

/** Shows the product's version while the wheel is made. */
export const SplashWindow = {
  async show(shell: Shell, filePath: string): Promise<void> {
    const { windows } = shell
    // A call while the splash is open also skips the wheel's setup below.
    if (windows.get(id)) return
    await windows.open(id, shellPageUrl('splash'), {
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
    const wheel = await WheelWindow.init(shell, filePath)
    onFirstLoad(wheel, () => {
      SplashWindow.close(shell)
      WheelWindow.show(windows, firstPlace(windows.screen.primary()))
    })
  },

  close({ windows }: Shell): void {
    windows.get(id)?.close()
  },
}
