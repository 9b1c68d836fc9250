import { english } from '#nls/english.ts'
import { findApplication } from './application.ts'

export type Strings = typeof english

/** Under this name main shares the texts when they aren't English. */
export const sharedStringsKey = 'strings'

let strings: Strings | undefined

/** The shell's texts in the system's language, as it was when the application started. */
export const i18n: Strings = {
  get components() {
    return read().components
  },
  get errors() {
    return read().errors
  },
  get names() {
    return read().names
  },
  get notifications() {
    return read().notifications
  },
}

function read(): Strings {
  strings ??= findApplication()?.windows.shared.get(sharedStringsKey) as Strings | undefined
  return strings ?? english
}
