/*
 * Lays a translation file over the English texts and shares the result with the windows.
 */
import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { type Strings, sharedStringsKey } from '#common/shell/i18n.ts'
import { getAppLocale, getShortLocale } from '#common/shell/locale.ts'
import { english } from '#nls/english.ts'
import type { Shell } from '../shell.ts'

/** Shares the interface texts in the system's language with every page. A translation replaces whole areas. */
export async function loadStrings({ app, windows }: Pick<Shell, 'app' | 'windows'>): Promise<void> {
  const { locale, paths } = app.info
  // Nothing is shared for English, and no file is looked for.
  if (getShortLocale(locale) === 'en') return
  const name = getAppLocale(locale)
  try {
    const translation = await FileSystemUtils.readJSONFile<Partial<Strings>>(
      join(paths.app, 'nls', name, 'strings.json'),
    )
    // The merge is shallow: a translation with only "notifications" replaces that area entirely
    // and leaves "components" English.
    windows.shared.set(sharedStringsKey, { ...english, ...translation })
  } catch {
    // A missing or unreadable translation doesn't stop the start.
    console.warn(`Unable to load strings module for ${name}.`)
  }
}
