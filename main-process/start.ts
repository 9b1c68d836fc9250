import { resolve } from 'node:path'
import { createUpdater } from './autoUpdater.ts'
import { loadMain } from './loadMain.ts'
import { loadStrings } from './services/loadStrings.ts'
import type { Settings } from './settings.ts'
import type { Shell } from './shell.ts'
import { initApplicationSettings, removeApplicationSettings } from './shortcuts.ts'
import { MainWindowManager } from './windows/MainWindowManager.ts'

/** Does what the first argument asks: an installer's errand, or a normal start. */
export async function start(shell: Shell, settings: Settings): Promise<void> {
  const { app } = shell
  switch (app.launchArgs[0]) {
    case '--squirrel-install':
    case '--squirrel-updated':
      // The installer goes on whether there is a shortcut or not.
      await initApplicationSettings(shell).catch(() => {})
      return app.quit()
    case '--squirrel-uninstall':
      await removeApplicationSettings(shell).catch(() => {})
      return app.quit()
    case '--squirrel-obsolete':
      return app.quit()
    default:
      return init(shell, settings)
  }
}

async function init(shell: Shell, settings: Settings): Promise<void> {
  const { app, windows } = shell
  const manager = new MainWindowManager(shell)
  const isFirst = await app.requestSingleInstance((args, folder) =>
    manager.handleDuplicateInstance(fileArgument(args, folder)),
  )
  if (!isFirst) return app.quit()
  windows.shared.set('tenant', settings.defaultProdTenant)
  await loadStrings(shell)
  const initUpdate = createUpdater(shell, settings)
  loadMain(shell, settings)
  app.onOpenFile((path) => manager.handleFileOpen(path))
  app.onAllWindowsClosed(() => app.quit())
  await app.ready()
  await manager.init(fileArgument(app.launchArgs, process.cwd()))
  initUpdate()
}

/** The file that the first argument names, as seen from the folder in which it was typed; "" when it names none. */
export function fileArgument([path]: string[], folder: string): string {
  return path && !path.startsWith('-') ? resolve(folder, path) : ''
}
