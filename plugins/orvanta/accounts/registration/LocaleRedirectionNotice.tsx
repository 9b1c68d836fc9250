/*
 * Looks up the visitor's language preference where the notice is enabled, by default on the free
 * site, and works out from it and the current host name which other site to link to. Nothing is
 * rendered without a preference or when calcRegionHost yields no site.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { calcRegionHost } from './calcRegionHost.ts'
import { UserLocaleParser } from './UserLocaleParser.ts'

/** Tells a visitor of the free site of the regional one for their language. */
export function LocaleRedirectionNotice({ enabled = AppConfig.isFreeSite() }: { enabled?: boolean }) {
  const { alert, linkText } = lang.registration.LocaleRedirectionNotice
  const { value: preference } = useLoaded('own', () => (enabled ? UserLocaleParser.getUserPreference() : undefined))
  const site = preference && calcRegionHost(preference, location.hostname)
  if (!site) return null
  return (
    <div className="alert localeredirectionnotice">
      <span className="p-icon-info-circle" aria-hidden="true" />
      <p>
        {alert} <a href={site}>{linkText}</a>
      </p>
    </div>
  )
}
