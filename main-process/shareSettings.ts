import { sharedStringsKey } from '#common/shell/i18n.ts'
import { type SharedSettings, sharedSettingsKey } from '#common/shell/sharedSettings.ts'
import type { Settings } from './settings.ts'
import type { Shell } from './shell.ts'

/** What no page of a school may change: the school whose pages may ask, and where users are led to sign in. */
export const OWN_VALUES = ['tenant', sharedSettingsKey, sharedStringsKey] as const

/** Only what pages need: the others are secrets or of no use there. */
export function shareSettings({ windows }: Pick<Shell, 'windows'>, settings: Settings): void {
  const { defaultProdTenant, defaultDevTenant, publicSite, DEFAULT_DOT_CMS_BASE, helpPages } = settings
  const shared: SharedSettings = { defaultProdTenant, defaultDevTenant, publicSite, DEFAULT_DOT_CMS_BASE, helpPages }
  windows.shared.set(sharedSettingsKey, shared)
}
