import './site-footer.css'
import clsx from 'clsx'
import type { BaseProps } from '#foundation/components/BaseComponent.tsx'
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { lang } from '#foundation/locale/lang.ts'
import { SOCIAL_PAGES } from '#foundation/rest/deployment.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'

/**
 * An address that is left out falls back to the one in `EXTERNAL_URLS`. Only `undefined` counts as
 * left out, not an empty string.
 */
export interface SiteFooterProps extends BaseProps {
  baseCls?: string
  wrapperCls?: string
  privacyPolicyURL?: string
  cookiesPolicyURL?: string
  tosURL?: string
  impressumURL?: string
}

/** The icon of each network and the name that screen readers say. */
const NETWORKS = [
  [SOCIAL_PAGES.facebook, 'p-icon-facebook', 'Facebook'],
  [SOCIAL_PAGES.twitter, 'p-icon-twitter', 'Twitter'],
  [SOCIAL_PAGES.linkedin, 'p-icon-linkedin', 'LinkedIn'],
  [SOCIAL_PAGES.googlePlus, 'p-icon-google-plus', 'Google+'],
].filter(([address]) => address)

/** Closes the pages that everybody can see. */
export function SiteFooter({
  baseCls = 'marketing-site-footer',
  wrapperCls,
  privacyPolicyURL = EXTERNAL_URLS.PRIVACY_POLICY,
  cookiesPolicyURL = EXTERNAL_URLS.COOKIE_POLICY,
  tosURL = EXTERNAL_URLS.TERMS_OF_SERVICE,
  impressumURL = EXTERNAL_URLS.DE_IMPRESSUM,
}: SiteFooterProps) {
  const { header, footer } = lang.core.external
  // Pairs of address and label, drawn in this order. The label is also the key, so two pages can't
  // share one. For 'de-AT' the imprint follows as a fourth page, for 'en-GB' it stays at these
  // three; a locale that isn't set counts as not German.
  const pages = [
    [privacyPolicyURL, footer.privacyPolicy],
    [cookiesPolicyURL, footer.cookiePolicy],
    [tosURL, footer.tos],
  ]
  // German law asks for it.
  if (LocaleStore.locale?.startsWith('de')) pages.push([impressumURL, footer.impressum])
  return (
    <footer className={clsx(baseCls, wrapperCls)}>
      <div className="site-footer-inner">
        <img src="images/logos/logo-orvanta-white.png" alt={header.orvanta} />
        <div className="legal">
          <ul>
            {pages.map(([address, name]) => (
              <li key={name}>
                <a href={address} target="_blank" rel="noreferrer">
                  {name}
                </a>
              </li>
            ))}
          </ul>
          <p>{footer.cookiesMsg}</p>
        </div>
        <div className="social">
          {NETWORKS.length > 0 && (
            <ul>
              {NETWORKS.map(([address, icon, name]) => (
                <li key={name}>
                  <a className={clsx('social-link round', icon)} href={address} title={name}>
                    <span className="ov-hidden-label">{name}</span>
                  </a>
                </li>
              ))}
            </ul>
          )}
          <p>
            ©{new Date(schoolNow()).getFullYear()} {footer.copyrightMsg}
          </p>
        </div>
      </div>
    </footer>
  )
}
