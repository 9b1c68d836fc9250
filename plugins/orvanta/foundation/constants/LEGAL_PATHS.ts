/** Where a school's content site has its legal pages. */
export const LEGAL_PATHS = {
  PRIVACY_POLICY: '/privacy-policy',
  TERMS_OF_SERVICE: '/terms-of-service',
  COOKIE_POLICY: '/cookie-policy',
  ACCEPTABLE_USE_POLICY: '/acceptable-use-policy',
  MARKETPLACE_TERMS: '/marketplace-terms-and-conditions',
  PROFESSIONAL_SERVICES_TERMS: '/professional-services-terms-and-conditions',
  SUBSCRIPTION_TERMS: '/subscription-terms-and-conditions',
  DE_IMPRESSUM: '/de/about/impressum.html',
} as const
