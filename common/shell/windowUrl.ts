import { application } from './application.ts'
import { fileAddress } from './fileAddress.ts'
import { getAppLocale } from './locale.ts'

/** Where the web application is loaded from. */
export const windowUrl = {
  get DEV_URL(): string {
    return `http://localhost:3000/?lang=${getAppLocale()}`
  },

  /** The copy that comes with the application. */
  get LOCAL_OV(): string {
    return `${fileAddress(`${application().info.paths.app}/plugins/orvanta/index.html`)}?lang=${getAppLocale()}`
  },

  tenantUrl(): string {
    return String(application().windows.shared.get('tenant') ?? '')
  },

  orvantaURL(tenant?: string, isDevelopment = false): string {
    if (isDevelopment) return windowUrl.DEV_URL
    return `${tenant || windowUrl.tenantUrl()}/orvanta?lang=${getAppLocale()}`
  },

  /**
   * The local copy in windows that work without the school's server; the web application knows them by the mark in the
   * address. What needs the school, such as a class session, is loaded from there: no school answers a page from a file.
   */
  offlineURL(): string {
    return `${windowUrl.localURL(true)}&ovdURL=true`
  },

  localURL(isDevelopment = false): string {
    return isDevelopment && application().info.isDevelopment ? windowUrl.DEV_URL : windowUrl.LOCAL_OV
  },
}
