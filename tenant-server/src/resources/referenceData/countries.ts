/*
 * Builds, once when the module loads, the sorted list of countries and the states of the five
 * countries that list them. Intl.DisplayNames supplies the English country names, and each id is
 * either a shared constant or a hash, so no table has to hold them. COUNTRIES and
 * STATES_BY_COUNTRY both get a country's id from countryId, and that common step is what lets
 * statesOf find the states for an id picked from COUNTRIES.
 */
import { DEFAULT_COUNTRY_ID } from '#foundation/constants/REFERENCE_TYPES.ts'
import { fixedId } from './fixedId.ts'

export interface Named {
  id: string
  name: string
}

const CODES = `
  AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BV BW BY BZ CA CC
  CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ET FI FJ FK FM FO FR GA GB GD
  GE GF GG GH GI GL GM GN GP GQ GR GS GT GU GW GY HK HM HN HR HT HU ID IE IL IM IN IO IQ IR IS IT JE JM JO JP KE KG KH
  KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU MV MW
  MX MY MZ NA NC NE NF NG NI NL NO NP NR NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW SA SB SC
  SD SE SG SH SI SJ SK SL SM SN SO SR SS ST SV SX SY SZ TC TD TF TG TH TJ TK TL TM TN TO TR TT TV TW TZ UA UG UM US UY
  UZ VA VC VE VG VI VN VU WF WS YE YT ZA ZM ZW`
  .trim()
  .split(/\s+/)

/** The states and provinces of the countries whose addresses need one. */
const STATES: Record<string, string> = {
  AU: `Australian Capital Territory, New South Wales, Northern Territory, Queensland, South Australia, Tasmania, Victoria,
    Western Australia`,
  BR: `Acre, Alagoas, Amapá, Amazonas, Bahia, Ceará, Distrito Federal, Espírito Santo, Goiás, Maranhão, Mato Grosso,
    Mato Grosso do Sul, Minas Gerais, Pará, Paraíba, Paraná, Pernambuco, Piauí, Rio de Janeiro, Rio Grande do Norte,
    Rio Grande do Sul, Rondônia, Roraima, Santa Catarina, São Paulo, Sergipe, Tocantins`,
  CA: `Alberta, British Columbia, Manitoba, New Brunswick, Newfoundland and Labrador, Northwest Territories, Nova Scotia,
    Nunavut, Ontario, Prince Edward Island, Quebec, Saskatchewan, Yukon`,
  MX: `Aguascalientes, Baja California, Baja California Sur, Campeche, Chiapas, Chihuahua, Ciudad de México, Coahuila,
    Colima, Durango, Estado de México, Guanajuato, Guerrero, Hidalgo, Jalisco, Michoacán, Morelos, Nayarit, Nuevo León,
    Oaxaca, Puebla, Querétaro, Quintana Roo, San Luis Potosí, Sinaloa, Sonora, Tabasco, Tamaulipas, Tlaxcala, Veracruz,
    Yucatán, Zacatecas`,
  US: `Alabama, Alaska, Arizona, Arkansas, California, Colorado, Connecticut, Delaware, District of Columbia, Florida,
    Georgia, Hawaii, Idaho, Illinois, Indiana, Iowa, Kansas, Kentucky, Louisiana, Maine, Maryland, Massachusetts,
    Michigan, Minnesota, Mississippi, Missouri, Montana, Nebraska, Nevada, New Hampshire, New Jersey, New Mexico,
    New York, North Carolina, North Dakota, Ohio, Oklahoma, Oregon, Pennsylvania, Rhode Island, South Carolina,
    South Dakota, Tennessee, Texas, Utah, Vermont, Virginia, Washington, West Virginia, Wisconsin, Wyoming`,
}

const names = new Intl.DisplayNames('en', { type: 'region' })

/**
 * The order follows the English name, not the code: AE becomes "United Arab Emirates" and lands
 * far from AD, "Andorra".
 */
export const COUNTRIES: readonly Named[] = CODES.map((code) => ({
  id: countryId(code),
  name: names.of(code) ?? code,
})).sort((a, b) => a.name.localeCompare(b.name, 'en'))

/**
 * The pattern also takes in the line breaks inside the lists above, so "Western Australia" comes
 * out without its indentation. The country's code is part of the hash, so equal state names in two
 * countries would still get different ids. Rewording a state's name changes its id.
 */
const STATES_BY_COUNTRY = new Map(
  Object.entries(STATES).map(([code, list]) => [
    countryId(code),
    list.split(/,\s+/).map((name) => ({ id: fixedId('state', code, name), name })),
  ]),
)

/** No states for a country that an address names without one. */
export function statesOf(country: string): readonly Named[] {
  return STATES_BY_COUNTRY.get(country) ?? []
}

/**
 * US gets the shared constant, while AU, for example, gets the hash of "country" and "AU". Keys
 * and entries must both come from here, or a country would lose its states.
 */
function countryId(code: string): string {
  return code === 'US' ? DEFAULT_COUNTRY_ID : fixedId('country', code)
}
