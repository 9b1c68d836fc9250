import { LEGAL_PATHS } from '#foundation/constants/LEGAL_PATHS.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'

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
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <style>body { max-width: 36em; margin: 3em auto; padding: 0 1.5em; font: 1.0625em/1.5 system-ui, sans-serif }</style>
  </head>
  <body>
    <h1>${title}</h1>
    <p>${escapeHtml(school)} has not published this text here. Please ask the school for it.</p>
    <p><a href="/">Orvanta</a></p>
  </body>
</html>
`
}
