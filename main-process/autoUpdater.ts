import { logService } from '#common/LogService.ts'
import { CrashReporter } from './services/CrashReporter.ts'
import { preferencesOf } from './services/preferences.ts'
import { Updater } from './services/Updater.ts'
import type { Settings } from './settings.ts'
import type { Shell } from './shell.ts'

/** Looks for updates at the service of `base`; without one, at the maker's. */
export type InitUpdate = (base?: string) => Promise<void>

/** Keeps the application current, also from the service that the teacher's school names. */
export function createUpdater(shell: Shell, settings: Settings): InitUpdate {
  const updater = new Updater(shell, settings.updateKey)
  const crashReporter = new CrashReporter(shell)
  updater.onDownloaded = () => shell.windows.get('wheel')?.page.send('update-downloaded')

  const initUpdate: InitUpdate = async (base = settings.DEFAULT_FEED_URL) => {
    const feed = feedAddress(base, shell.app.info)
    if (!feed || !(await isWanted(shell))) return
    logService.info('Checking for update at: ', feed)
    await updater.check(feed)
  }
  shell.messages.on('update-address', (_, base, automaticUpdates) => {
    crashReporter.initCrashReporter(base)
    if (automaticUpdates) void initUpdate(base)
  })
  return initUpdate
}

/** The teacher may have switched updates off. */
async function isWanted(shell: Shell): Promise<boolean> {
  try {
    return (await preferencesOf(shell).readPreferences()).automaticallyUpdate !== false
  } catch (error) {
    logService.warn('autoUpdater -> preferences', error)
    return false
  }
}

/** Nothing where the system's own packages bring the updates. */
export function feedAddress(
  base: string,
  { platform, arch, version }: Pick<Shell['app']['info'], 'platform' | 'arch' | 'version'>,
): string | undefined {
  if (!base) return undefined
  if (platform === 'darwin') return `${base}/update/mac/${version}`
  if (platform !== 'win32') return undefined
  return `${base}/release/latest/${['ia32', 'x32', 'x86'].includes(arch) ? 'win32' : 'win64'}`
}
