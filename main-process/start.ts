import { resolve } from 'node:path'
import { logService } from '#common/LogService.ts'
import { createUpdater } from './autoUpdater.ts'
import { loadStrings } from './services/loadStrings.ts'
import type { Settings } from './settings.ts'
import type { Shell } from './shell.ts'
import { initApplicationSettings, removeApplicationSettings } from './shortcuts.ts'
import { MainWindowManager } from './windows/MainWindowManager.ts'
import { bringWheelBack } from './windows/wheel/bringWheelBack.ts'

/** Does what the first argument asks, an installer's errand or a normal start, and tells whether the shell runs now. */
export async function start(shell: Shell, settings: Settings): Promise<boolean> {
  const errand = errands.get(shell.app.launchArgs[0] ?? '')
  if (!errand && (await init(shell, settings))) return true
  // The installer goes on whether there is a shortcut or not.
  await errand?.(shell).catch(() => {})
  shell.app.quit()
  return false
}

const errands = new Map<string, (shell: Shell) => Promise<void>>([
  ['--squirrel-install', initApplicationSettings],
  ['--squirrel-updated', initApplicationSettings],
  ['--squirrel-uninstall', removeApplicationSettings],
  ['--squirrel-obsolete', async () => {}],
])

/** False when another instance runs already; that one has taken over the file to open. */
async function init(shell: Shell, settings: Settings): Promise<boolean> {
  const { app } = shell
  const manager = new MainWindowManager(shell)
  const isFirst = await app.requestSingleInstance((args, folder) => {
    manager.handleFileOpen(fileArgument(args, folder))
    bringWheelBack(shell)
  })
  if (!isFirst) return false
  const initUpdate = createUpdater(shell, settings)
  app.onOpenFile((path) => manager.handleFileOpen(path))
  app.onAllWindowsClosed(() => app.quit())
  await app.ready(() => Promise.all([loadModules(shell, settings), loadStrings(shell)]))
  await manager.init(fileArgument(app.launchArgs, process.cwd()))
  void initUpdate()
  return true
}

async function loadModules(shell: Shell, settings: Settings): Promise<void> {
  const { loadMain } = await import('./loadMain.ts')
  loadMain(shell, settings)
  const { clearUnchangedCopies } = await import('./services/entities/workingCopies.ts')
  clearUnchangedCopies().catch((error) => logService.error('start -> clearUnchangedCopies', error))
}

/** The file that the first argument names, as seen from the folder in which it was typed; "" when it names none. */
export function fileArgument([path]: string[], folder: string): string {
  return path && !path.startsWith('-') ? resolve(folder, path) : ''
}
