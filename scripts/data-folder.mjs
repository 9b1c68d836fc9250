import { homedir } from 'node:os'
import { join } from 'node:path'

/** Where programs keep what belongs to this user.
 * @param {NodeJS.ProcessEnv} [environment] */
export function appDataFolder({ APPDATA, XDG_CONFIG_HOME } = process.env) {
  if (process.platform === 'win32') return APPDATA || join(homedir(), 'AppData/Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support')
  return XDG_CONFIG_HOME || join(homedir(), '.config')
}

/** Where Orvanta does, unless it is told otherwise.
 * @param {NodeJS.ProcessEnv} [environment] */
export function defaultDataFolder(environment) {
  return join(appDataFolder(environment), 'OrvantaDesktopData')
}
