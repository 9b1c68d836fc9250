import { LEGAL_PATHS } from '#foundation/constants/LEGAL_PATHS.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { plainPage } from './plainPage.ts'

const TITLES: Record<string, string> = {
  [LEGAL_PATHS.PRIVACY_POLICY]: 'Privacy policy',
  [LEGAL_PATHS.TERMS_OF_SERVICE]: 'Terms of service',
  [LEGAL_PATHS.COOKIE_POLICY]: 'Cookie policy',
  [LEGAL_PATHS.ACCEPTABLE_USE_POLICY]: 'Acceptable use policy',
  [LEGAL_PATHS.MARKETPLACE_TERMS]: 'Marketplace terms and conditions',
  [LEGAL_PATHS.PROFESSIONAL_SERVICES_TERMS]: 'Professional services terms and conditions',
  [LEGAL_PATHS.SUBSCRIPTION_TERMS]: 'Subscription terms and conditions',
  [LEGAL_PATHS.DE_IMPRESSUM]: 'Impressum',
}

/** Only the school itself can write its legal texts: the page at such an address tells whom to ask. */
export function legalPage(path: string, school: string): string | undefined {
  const title = TITLES[path]
  if (!title) return undefined
  return plainPage(
    title,
    `<p>${escapeHtml(school)} has not published this text here. Please ask the school for it.</p>`,
  )
}
