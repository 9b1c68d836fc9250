/** Addresses that belong to an installation. A build for another one sets them in its environment. */
const settings: Record<string, string | undefined> = import.meta.env ?? {}

export const DEVICE_MANAGEMENT_SERVER_URL =
  settings.VITE_DEVICE_MANAGEMENT_SERVER_URL ?? 'https://devices.orvanta.example'
export const DEFAULT_BACKEND_URL = settings.VITE_DEFAULT_BACKEND_URL ?? 'https://school.orvanta.example'

/** Search patterns; a matching address belongs to an outside service, which gets neither cookies nor our headers. */
export const EXTERNAL_SERVICES_PATTERNS = [
  settings.VITE_GEO_LOCATION_PATTERN ?? '^http://geo-location\\.orvanta\\.example/',
]

/** The support messenger's script, without the tenant's id at its end. */
export const SUPPORT_MESSENGER_URL = settings.VITE_SUPPORT_MESSENGER_URL ?? 'https://messenger.orvanta.example/widget/'

/** Where parents get their app. Only the stores that are named are offered. */
export const PARENT_APP_STORES = {
  apple: settings.VITE_PARENT_APP_APPLE_URL,
  google: settings.VITE_PARENT_APP_GOOGLE_URL,
}

/** Our pages in social networks, of which the footer shows those that are named. */
export const SOCIAL_PAGES = {
  facebook: settings.VITE_FACEBOOK_PAGE_URL,
  twitter: settings.VITE_TWITTER_PAGE_URL,
  linkedin: settings.VITE_LINKEDIN_PAGE_URL,
  googlePlus: settings.VITE_GOOGLE_PLUS_PAGE_URL,
}

/** The first labels of two hosts: lessons that name media on the one get them from the other. */
export const PUBLIC_WEB_HOST = settings.VITE_PUBLIC_WEB_HOST ?? ''
export const PRODUCTION_HOST = settings.VITE_PRODUCTION_HOST ?? ''

/** Where the social networks take what a user shares. */
export const SHARE_HOSTS = {
  twitter: settings.VITE_TWITTER_SHARE_URL ?? 'https://twitter.com',
  facebook: settings.VITE_FACEBOOK_SHARE_URL ?? 'https://www.facebook.com',
}

/** In development, shared addresses name the second of these for the first, which no network can reach. */
export const LOCAL_DEVELOPMENT_URL = settings.VITE_LOCAL_DEVELOPMENT_URL ?? ''
export const REACHABLE_DEVELOPMENT_URL = settings.VITE_REACHABLE_DEVELOPMENT_URL ?? ''

/** The help on downloading and installing; by default the school's own page. */
export const DOWNLOAD_HELP_URL = settings.VITE_DOWNLOAD_HELP_URL ?? '/desktop/help'

/** The sites of the free service by their region's code, as JSON. An installation has none unless it names them. */
export const REGION_SITES: Readonly<Record<string, string>> = JSON.parse(settings.VITE_REGION_SITES ?? '{}')

/** The back-end of a developer whose pages come from "localhost"; by default the page's own. */
export const DEVELOPMENT_BACKEND_URL = settings.VITE_DEVELOPMENT_BACKEND_URL
