import { join } from 'node:path'
import { english } from '#nls/english.ts'
import { type Strings, sharedStringsKey } from '#renderer-process/services/i18n.ts'
import { getAppLocale, getShortLocale } from '#renderer-process/services/locale.ts'
import type { Shell } from '../shell.ts'
import { FileSystemUtils } from './files/FileSystemUtils.ts'

/** Shares the interface texts in the system's language with every page. A translation replaces whole areas. */
export async function loadStrings({ app, windows }: Pick<Shell, 'app' | 'windows'>): Promise<void> {
  const { locale, paths } = app.info
  if (getShortLocale(locale) === 'en') return
  const name = getAppLocale(locale)
  try {
    const translation = await FileSystemUtils.readJSONFile<Partial<Strings>>(
      join(paths.app, 'nls', name, 'strings.json'),
    )
    windows.shared.set(sharedStringsKey, { ...english, ...translation })
  } catch {
    console.warn(`Unable to load strings module for ${name}.`)
  }
}
