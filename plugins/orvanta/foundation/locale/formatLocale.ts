/** Languages that would otherwise count years or write digits in their own way. */
const OWN_WAYS = /^(ar|fa|th)\b/

/** The locale to hand to `Intl`: dates and numbers as the language writes them, but Gregorian and in Latin digits. */
export function formatLocale(language = globalThis.document?.documentElement.lang ?? ''): string {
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
