import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { firstPlace } from '#common/shell/wheel/firstPlace.ts'
import { onFirstLoad, WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
import type { Shell } from '../shell.ts'

const id = 'splash'

/** Shows the product's version while the wheel is made. */
export const SplashWindow = {
  async show(shell: Shell, filePath: string): Promise<void> {
    const { windows } = shell
    if (windows.get(id)) return
    // The wheel is asked for first: it gets the window that the browser has ready, and loads while the splash opens.
    const making = WheelWindow.init(shell, filePath)
    const opening = windows.open(id, shellPageUrl('splash'), {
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
    let isLoaded = false
    const showWheel = () => {
      isLoaded = true
      SplashWindow.close(shell)
      WheelWindow.show(windows, firstPlace(windows.screen.primary()))
    }
    await Promise.all([making.then((wheel) => onFirstLoad(wheel, showWheel)), opening])
    if (isLoaded) SplashWindow.close(shell)
  },

  close({ windows }: Shell): void {
    windows.get(id)?.close()
  },
}
