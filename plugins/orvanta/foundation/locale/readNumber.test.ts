/*
 * Reads tables of typed numbers by the signs of several languages and compares them with the
 * stored form, which has a point as its decimal sign and nothing between thousands. Most tests
 * hand the signs over as an argument; `explainNumber` takes none and needs a page. What is no
 * number gives an empty text from `toStoredNumber` and `toAnsweredNumber`, but undefined from
 * `readStoredNumber`.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { formatNumber } from './formatNumber.ts'
import { numberSigns, UNKNOWN_SIGNS } from './numberSigns.ts'
import { explainNumber, readStoredNumber, toAnsweredNumber, toStoredNumber } from './readNumber.ts'

afterEach(() => vi.unstubAllGlobals())

/** What is typed, and what it means on an English, a German, a French, a Turkish and an Arabic page. */
const TYPED: [string, string, string?, string?, string?, string?][] = [
  ['1000', '1000'],
  ['3.14', '3.14'],
  ['3,14', '3.14'],
  ['0,125', '0.125'],
  ['1,234.5', '1234.5'],
  ['1.234,5', '1234.5'],
  ['1.000.000', '1000000'],
  ["1'000", '1000'],
  ['1\u202f000', '1000'],
  ['3.125', '3.125', '3125', '', '3125', '3.125'],
  ['3,125', '3125', '3.125', '3.125', '3.125', '3125'],
  ['\u22122,50', '-2.50'],
  ['- 2', '-2'],
  ['+007', '7'],
  ['.5', '0.5'],
  ['5.', '5'],
  ['1,5e-34', '1.5e-34'],
  ['٣٫١٢٥', '3.125'],
  ['۱۲٬۰۰۰', '12000'],
  ['１２．５', '12.5'],
  ['๓.๕', '3.5'],
  ['१२', '12'],
  ['', ''],
  ['-', ''],
  ['1e', ''],
  ['1,2,3', ''],
  ['1,00.5', ''],
  ['12 34', ''],
  ['3 kg', ''],
  ['1/2', ''],
]

describe.each(['en', 'de', 'fr', 'tr', 'ar'])('on a page in %s', (language) => {
  const signs = numberSigns(language)
  // English is 0, so its index below is -1 and finds nothing.
  const place = ['en', 'de', 'fr', 'tr', 'ar'].indexOf(language)

  test.each(TYPED)('"%s" is read', (typed, english, ...others) => {
    // A row lists the other languages only where they differ. "3.125" on a German page takes
    // `others[0]`, "3125"; a missing entry falls back to the English one, while an empty text
    // counts as an answer of its own.
    expect(toStoredNumber(typed, signs)).toBe(others[place - 1] ?? english)
  })

  test.each(['0', '-1234.567', '3.125', '6.6e-34', '1000', '2.50'])('%s is read as it was written', (stored) => {
    // Without `decimals`, `formatNumber` only swaps the point, so "2.50" becomes "2,50" in German
    // and must keep its last zero on the way back.
    expect(toStoredNumber(formatNumber(stored, undefined, signs), signs)).toBe(stored)
  })
})

test.each([
  ['3*10^8', '3e8'],
  ['1,6 · 10⁻¹⁹', '1.6e-19'],
  ['6.02 x 10^(23)', '6.02e23'],
  ['-1.414', '-1.414'],
  ['3*10', ''],
  ['10^8', ''],
])('as an answer, a French page takes %s for "%s"', (typed, stored) => {
  // A power of ten needs both a factor and an exponent: "3*10" and "10^8" give nothing.
  expect(toAnsweredNumber(typed, numberSigns('fr'))).toBe(stored)
})

test.each([
  ['en', '2,345 g', '2,345 = 2345'],
  ['en', '2.345', undefined],
  ['de', '1.414', '1.414 = 1414'],
  ['de', 'x = 1,414 and y = 1.414', '1.414 = 1414'],
  ['de', '1.41 and 0.125 and 1.234.567 and 1.234,5', undefined],
  ['fr', '1.414', '1.414 = 1,414'],
])('a page in %s tells of "%s" that %s', (lang, typed, line) => {
  // `formatLocale` looks up the language in the global `document`, so this one attribute is enough
  // of a page.
  vi.stubGlobal('document', { documentElement: { lang } })
  // A line is due only where a sign could be misread: "1.414" is 1414 in German, but "1.41" has
  // too few digits for thousands.
  expect(explainNumber(typed)).toBe(line)
})

test('where the language isn’t known, Arabic signs still tell what a number means', () => {
  const read = (typed: string) => toStoredNumber(typed, UNKNOWN_SIGNS)
  // With both signs empty, a plain "3.125" could be either number and gives nothing.
  expect(['٣٫١٢٥', '٣٬١٢٥', '٣٬١٢٥٫٥', '3.125'].map(read)).toEqual(['3.125', '3125', '3125.5', ''])
})

// Trying each way to part the digits would take far longer.
test('a long row of digits that is no number is turned down at once', { timeout: 3000 }, () => {
  // The "x" comes last, so the digits before it give no hint that the row will fail.
  expect(readStoredNumber(`${'1'.repeat(200_000)}x`)).toBeUndefined()
})
