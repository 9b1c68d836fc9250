import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import type { Shell } from '../shell.ts'

export interface Preferences {
  /** On when there is no file yet, off when the file doesn't tell. */
  automaticallyUpdate?: boolean
  /** The recognition locale, "en_US" when absent. */
  hwrLanguage?: string
  eulaAccepted?: boolean
}

export interface PreferencesStore {
  readPreferences(): Promise<Preferences>
  /** Replaces the whole document. */
  writePreferences(preferences: Preferences): Promise<void>
  /** Changes the given members and leaves the others as they are now. */
  changePreferences(changes: Preferences): Promise<Preferences>
}

export function registerPreferences({ app, services }: Pick<Shell, 'app' | 'services'>): void {
  const store = preferencesOf({ app })
  const { readPreferences } = store
  // The web application's pages only ask whether updates are wanted.
  services.provide<Partial<PreferencesStore>>('preferences', ['shell', 'offline', 'session', 'provider'], ({ kind }) =>
    kind === 'shell' ? store : { readPreferences },
  )
}

export function preferencesOf({ app }: Pick<Shell, 'app'>): PreferencesStore {
  return preferencesStore(join(app.info.paths.userData, 'preferences.json'))
}

export function preferencesStore(file: string): PreferencesStore {
  return {
    async readPreferences() {
      try {
        return (await FileSystemUtils.readJSONFile<Preferences>(file)) ?? {}
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code === 'ENOENT') return { ...defaults }
        throw error
      }
    },
    async writePreferences(preferences) {
      await mkdir(dirname(file), { recursive: true })
      await FileSystemUtils.writeJSONFile(file, preferences)
    },
    changePreferences: (changes) =>
      FileSystemUtils.changeJSONFile<Preferences>(file, (preferences = defaults) => ({ ...preferences, ...changes })),
  }
}

const defaults: Preferences = { automaticallyUpdate: true }
