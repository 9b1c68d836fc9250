import { logService } from '#common/LogService.ts'
import { setApplication } from '#common/shell/application.ts'
import { WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
import { preferencesOf } from '../services/preferences.ts'
import type { Shell } from '../shell.ts'
import { SplashWindow } from './SplashWindow.ts'
import { StartupWindow } from './StartupWindow.ts'

/** Leads from the first-run pages over the splash to the wheel, and hands it the files that are opened later. */
export class MainWindowManager {
  private readonly shell: Shell

  constructor(shell: Shell) {
    this.shell = shell
    setApplication({ info: shell.app.info, windows: shell.windows })
  }

  async init(filePath: string): Promise<void> {
    // The first-run page would take a moment only to find that it has nothing to show.
    if (await this.hasAgreed()) return this.showWheel(filePath)
    let isDone = false
    this.shell.messages.on('startup-finish', () => {
      // A second press of the same button.
      if (isDone) return
      isDone = true
      this.showWheel(filePath).catch((error) => {
        // A quit in the meantime takes the windows away.
        if (!this.shell.app.flags.forceQuit) logService.error('MainWindowManager -> showWheel', error)
        this.shell.app.quit()
      })
    })
    await StartupWindow.show(this.shell)
  }

  /** Who can't be known to have agreed is asked. */
  private async hasAgreed(): Promise<boolean> {
    try {
      return (await preferencesOf(this.shell).readPreferences()).eulaAccepted === true
    } catch (error) {
      logService.warn('MainWindowManager -> hasAgreed', error)
      return false
    }
  }

  private async showWheel(filePath: string): Promise<void> {
    await SplashWindow.show(this.shell, filePath)
    StartupWindow.close(this.shell)
  }

  handleFileOpen(path: string): void {
    WheelWindow.handleFileOpen(this.shell.windows, path)
  }
}
