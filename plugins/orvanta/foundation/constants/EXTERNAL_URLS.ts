import { AppConfig } from '../users/AppConfig.ts'

const PATHS = {
  PRIVACY_POLICY: '/privacy-policy',
  TERMS_OF_SERVICE: '/terms-of-service',
  COOKIE_POLICY: '/cookie-policy',
  ACCEPTABLE_USE_POLICY: '/acceptable-use-policy',
  MARKETPLACE_TERMS: '/marketplace-terms-and-conditions',
  PROFESSIONAL_SERVICES_TERMS: '/professional-services-terms-and-conditions',
  SUBSCRIPTION_TERMS: '/subscription-terms-and-conditions',
  DE_IMPRESSUM: '/de/about/impressum.html',
}

/** The legal pages on the tenant's content site, whose address is only known once its configuration has come. */
export const EXTERNAL_URLS = Object.defineProperties(
  {},
  Object.fromEntries(
    Object.entries(PATHS).map(([name, path]) => [name, { enumerable: true, get: () => AppConfig.dotCmsUrl() + path }]),
  ),
) as { readonly [Name in keyof typeof PATHS]: string }
