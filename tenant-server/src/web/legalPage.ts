/*
 * Answers the known legal addresses with a plain page that has the matching title and names the
 * school. Any other path gives undefined.
 */
import { LEGAL_PATHS } from '#foundation/constants/LEGAL_PATHS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import server from '#strings/en-US/server.json'
import { htmlWords, plainPage } from './plainPage.ts'

/**
 * The value type ties each title to an existing English string, so a misspelt key doesn't compile.
 */
const TITLES: Record<string, keyof typeof server.legal> = {
  [LEGAL_PATHS.PRIVACY_POLICY]: 'privacy',
  [LEGAL_PATHS.TERMS_OF_SERVICE]: 'terms',
  [LEGAL_PATHS.COOKIE_POLICY]: 'cookies',
  [LEGAL_PATHS.ACCEPTABLE_USE_POLICY]: 'acceptableUse',
  [LEGAL_PATHS.MARKETPLACE_TERMS]: 'marketplace',
  [LEGAL_PATHS.PROFESSIONAL_SERVICES_TERMS]: 'services',
  [LEGAL_PATHS.SUBSCRIPTION_TERMS]: 'subscriptions',
  [LEGAL_PATHS.DE_IMPRESSUM]: 'impressum',
}

/** Only the school itself can write its legal texts: the page at such an address tells whom to ask. */
export async function legalPage(path: string, school: string, language?: string): Promise<string | undefined> {
  const title = TITLES[path]
  if (!title) return undefined
  const words = await htmlWords(language, server.legal)
  // Title and sentence come escaped from `htmlWords`; the school's name is inserted afterwards and
  // needs its own escaping.
  return plainPage(words[title], `<p>${stringFormat(words.notPublished, escapeHtml(school))}</p>`, language)
}
