import type { SharedSettings } from '#common/shell/sharedSettings.ts'
import { defaultDataFolder } from '../scripts/data-folder.mjs'

/** What may differ from one installation to the next. */
export interface Settings extends SharedSettings {
  /** Where the shell keeps its own files and the browser profile. */
  dataFolder: string
  /** Base of the update and crash-report services; none are asked while it is empty. */
  DEFAULT_FEED_URL: string
  /** The maker's public key (PEM or base64 of its DER form), with which every update must be signed. */
  updateKey: string
  /** Host that takes the usage counters; they stay on this computer while it is empty. */
  QD_URL: string
  /** User name and password for it, joined by a colon. */
  QD_BASIC_AUTH: string
  /** Where the packs of handwriting languages come from; without it there are none. */
  languagePackServer: string
  /** The program that turns flipcharts into lessons; looked for beside the application while it is empty. */
  flipChartConverter: string
  /** As the interactive board's driver tells it, "0" without a board. */
  boardSerialNumber: string
  isDevelopment: boolean
}

export function readSettings(environment: NodeJS.ProcessEnv = process.env): Settings {
  const tenant = withoutSlash(environment.ORVANTA_TENANT || 'http://localhost:4100')
  const contentSite = withoutSlash(environment.ORVANTA_CONTENT_SITE || tenant)
  const isDevelopment = environment.NODE_ENV === 'development'
  return {
    defaultProdTenant: tenant,
    defaultDevTenant: withoutSlash(environment.ORVANTA_DEV_TENANT || tenant),
    publicSite: environment.ORVANTA_PUBLIC_SITE ?? '',
    DEFAULT_DOT_CMS_BASE: contentSite,
    helpPages: environment.ORVANTA_HELP_SITE
      ? readHelpPages(withoutSlash(environment.ORVANTA_HELP_SITE))
      : { help: `${contentSite}/desktop/help`, support: `${contentSite}/desktop/support` },
    dataFolder: environment.ORVANTA_DATA || defaultDataFolder(environment),
    DEFAULT_FEED_URL: withoutSlash(environment.ORVANTA_UPDATES ?? ''),
    updateKey: environment.ORVANTA_UPDATE_KEY ?? '',
    QD_URL: (isDevelopment ? environment.ORVANTA_DEV_ANALYTICS : environment.ORVANTA_ANALYTICS) ?? '',
    QD_BASIC_AUTH: environment.ORVANTA_ANALYTICS_AUTH ?? '',
    languagePackServer: withoutSlash(environment.ORVANTA_LANGUAGE_PACKS ?? ''),
    flipChartConverter: environment.ORVANTA_FLIPCHART_CONVERTER ?? '',
    boardSerialNumber: environment.ORVANTA_BOARD || '0',
    isDevelopment,
  }
}

/** A help site leads on to channels and pages elsewhere, so that these may move without a new version of the shell. */
function readHelpPages(site: string): Settings['helpPages'] {
  return {
    videos: `${site}/videos`,
    help: `${site}/help`,
    support: `${site}/support`,
    facebook: `${site}/facebook`,
    twitter: `${site}/twitter`,
    youtube: `${site}/youtube`,
    google: `${site}/google`,
  }
}

function withoutSlash(address: string): string {
  return address.replace(/\/+$/, '')
}
