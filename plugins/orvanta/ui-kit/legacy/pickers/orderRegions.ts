/** The user's own country first; where the browser doesn't name one, the United States and the United Kingdom. */
export function orderRegions<Country extends { code?: string }>(countries: Country[], language: string): Country[] {
  const region = language.toUpperCase().split('-')[1]
  const first = region ? [region] : ['US', 'GB']
  const chosen = first.flatMap((code) => countries.filter((country) => country.code === code).slice(0, 1))
  return [...chosen, ...countries.filter((country) => !chosen.includes(country))]
}
