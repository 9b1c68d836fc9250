/*
 * Passes chosen abilities of the host on to pages as services: cookies and system for pages of the
 * kind "shell", dialogs for all of the shell's own pages. Each method hands its arguments to the
 * host and returns the host's answer.
 */
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { Cookies, Dialogs, System } from '#host/main/types.ts'
import type { Shell } from '../shell.ts'

/** What pages may have the operating system do; running programs is left to main. */
export type SystemService = Pick<System, 'openExternal' | 'openFolder' | 'notify'>

export type CookieService = Pick<Cookies, 'clearSession' | 'clearOtherSites'>

export function registerSystemServices({
  cookies,
  dialogs,
  services,
  system,
}: Pick<Shell, 'cookies' | 'dialogs' | 'services' | 'system'>) {
  // The methods are listed one by one instead of passing the host's object on, so a page can reach
  // these and no others. A method that the host gains later stays out until it is added here.
  services.provide<CookieService>('cookies', ['shell'], () => ({
    clearSession: (url) => cookies.clearSession(url),
    clearOtherSites: (url) => cookies.clearOtherSites(url),
  }))
  services.provide<Dialogs>('dialogs', OWN_PAGES, () => ({
    message: (options) => dialogs.message(options),
    error: (title, message) => dialogs.error(title, message),
    openFile: (options) => dialogs.openFile(options),
    saveFile: (options) => dialogs.saveFile(options),
    openFolder: (options) => dialogs.openFolder(options),
  }))
  services.provide<SystemService>('system', ['shell'], () => ({
    openExternal: (url) => system.openExternal(url),
    openFolder: (path) => system.openFolder(path),
    notify: (notice) => system.notify(notice),
  }))
}
