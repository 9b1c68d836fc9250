import { application } from './application.ts'

/** Settings of the installation that pages need too. Main shares them when it starts. */
export interface SharedSettings {
  /** The back-end that suggests a tenant, and the tenant when there is no suggestion. */
  defaultProdTenant: string
  /** Takes its place while the shell is developed. */
  defaultDevTenant: string
  /** Host name of the public site, whose back-end has a name of its own; none while it is empty. */
  publicSite: string
  /** Where the terms, privacy and cookie pages are when the tenant names no place. */
  DEFAULT_DOT_CMS_BASE: string
  /** Where the links of the help panel lead; one without a target isn't shown. */
  helpPages: Partial<Record<HelpPage, string>>
}

export type HelpPage = 'videos' | 'help' | 'support' | 'facebook' | 'twitter' | 'youtube' | 'google'

export const sharedSettingsKey = 'settings'

export function sharedSettings(): SharedSettings {
  return application().windows.shared.get(sharedSettingsKey) as SharedSettings
}
