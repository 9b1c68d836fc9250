/** Languages that would otherwise count years or write digits in their own way. */
const OWN_WAYS = /^(ar|fa|th)\b/

/** A page writes many numbers in one language, which `Intl` takes its time to read. */
let latest = { language: '', locale: 'en-US' }

/** The locale to hand to `Intl`: dates and numbers as the language writes them, but Gregorian and in Latin digits. */
export function formatLocale(language = globalThis.document?.documentElement.lang ?? ''): string {
  if (language !== latest.language) latest = { language, locale: readLanguage(language) }
  return latest.locale
}

function readLanguage(language: string): string {
  try {
    return new Intl.Locale(
      language,
      OWN_WAYS.test(language) ? { calendar: 'gregory', numberingSystem: 'latn' } : {},
    ).toString()
  } catch {
    // An address may ask for anything.
    return 'en-US'
  }
}
