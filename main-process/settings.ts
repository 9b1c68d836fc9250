import { homedir } from 'node:os'
import { join } from 'node:path'

/** What may differ from one installation to the next. */
export interface Settings {
  /** The school's address until the teacher chooses one. */
  tenantAddress: string
  /** Where the shell keeps its own files and the browser profile. */
  dataFolder: string
  /** Base of the update and crash-report services; none are asked while it is empty. */
  updateAddress: string
  isDevelopment: boolean
}

export function readSettings(environment: NodeJS.ProcessEnv = process.env): Settings {
  return {
    tenantAddress: (environment.ORVANTA_TENANT || 'http://localhost:4100').replace(/\/+$/, ''),
    dataFolder: environment.ORVANTA_DATA || join(perUserFolder(environment), 'OrvantaDesktopData'),
    updateAddress: environment.ORVANTA_UPDATES ?? '',
    isDevelopment: environment.NODE_ENV === 'development',
  }
}

function perUserFolder(environment: NodeJS.ProcessEnv): string {
  if (process.platform === 'win32') return environment.APPDATA || join(homedir(), 'AppData', 'Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return environment.XDG_CONFIG_HOME || join(homedir(), '.config')
}
