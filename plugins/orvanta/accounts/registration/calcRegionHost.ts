import { REGION_SITES } from '#foundation/rest/deployment.ts'
import type { LanguageRange } from './UserLocaleParser.ts'

/** The region of a language that is asked for without one. */
const LOCALE_REGIONS: Readonly<Record<string, string>> = {
  en: 'US',
  de: 'DE',
  fr: 'FR',
  lv: 'LV',
  cs: 'CZ',
  ar: 'AE',
  nl: 'NL',
  hu: 'HU',
  pt: 'PT',
  pl: 'PL',
  es: 'ES',
  lt: 'LT',
  no: 'NO',
  nb: 'NO',
  nn: 'NO',
  da: 'DK',
  fi: 'FI',
  et: 'ET',
}

/** The address of the regional site that suits a visitor better than the present host, if there is one. */
export function calcRegionHost(
  { code, region }: Omit<LanguageRange, 'quality'>,
  host: string,
  sites = REGION_SITES,
): string | undefined {
  const REGION_BY_HOST: Record<string, string> = {
    localhost: 'US',
    ...Object.fromEntries(Object.entries(sites).map(([name, address]) => [new URL(address).hostname, name])),
  }
  const wanted = region?.toUpperCase() ?? LOCALE_REGIONS[code.toLowerCase()]
  return wanted && wanted !== REGION_BY_HOST[host] ? sites[wanted] : undefined
}
