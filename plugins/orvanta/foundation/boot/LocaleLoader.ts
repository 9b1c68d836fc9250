import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { initializeLocale } from '../locale/initializeLocale.ts'
import { LocaleStore } from '../locale/LocaleStore.ts'
import { Localization } from '../locale/Localization.ts'
import { Environment } from '../rest/Environment.ts'
import { FetchClient } from '../rest/FetchClient.ts'
import { isLocalMode } from './isLocalMode.ts'

/** Chooses the page's language and loads its texts. */
export async function LocaleLoader(): Promise<void> {
  // Every language stands on these, so they come while the language is asked for.
  Promise.all([import('#strings/root.ts'), import('../utils/dates.ts')]).catch(() => undefined)
  const { locale } = await LocaleStore.initializeLocale(DesktopBridge.isEmbeddedInsideDesktop() || isLocalMode())
  initializeLocale()
  setEnvironmentLocale(locale)
  await Localization.initialize(locale)
}

export function setEnvironmentLocale(locale: string): void {
  Environment.language(locale)
  Environment.url = FetchClient.hostname
}
