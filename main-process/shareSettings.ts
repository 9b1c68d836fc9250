import { sharedStringsKey } from '#common/shell/i18n.ts'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { type SharedSettings, sharedSettingsKey } from '#common/shell/sharedSettings.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import type { Settings } from './settings.ts'
import type { Shell } from './shell.ts'

/** What no page of a school may change: the school whose pages may ask, and where users are led to sign in. */
export const OWN_VALUES = ['tenant', sharedSettingsKey, sharedStringsKey] as const

/** What a school's pages tell ours: the class session's state and answers, and that a sign-in has ended. */
export const FOREIGN_RIGHTS = {
  names: [
    'session-state',
    'session-window-ready',
    'session-answer',
    'sign-in-ended',
    // By these two the session's page shows a poll's results on the whiteboard.
    'current-card-request',
    'whiteboard-poll-results-start',
  ] satisfies Array<keyof Messages | keyof WindowEvents>,
  windows: [WINDOW_ID.WHITEBOARD],
}

/** Only what pages need: the others are secrets or of no use there. */
export function shareSettings({ windows }: Pick<Shell, 'windows'>, settings: Settings): void {
  const { defaultProdTenant, defaultDevTenant, publicSite, DEFAULT_DOT_CMS_BASE, helpPages } = settings
  const shared: SharedSettings = { defaultProdTenant, defaultDevTenant, publicSite, DEFAULT_DOT_CMS_BASE, helpPages }
  windows.shared.set(sharedSettingsKey, shared)
}
