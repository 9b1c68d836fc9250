/*
 * Checks both directions of the formats: `edit` turns typed text into what the field shows, and
 * `store` and `show` lead to the stored form and back. Most cases use English dates, and a table
 * of other languages covers their orders, signs and digits.
 */
import { expect, test } from 'vitest'
import { dateFormat, YEAR_FORMAT } from './typedTimes.ts'

/**
 * Named, so that the expected order and slashes don't depend on the page's language.
 */
const DATE_FORMAT = dateFormat('en')

// A sign follows once a part is complete: 12 gets its slash, while 1 waits for a second digit or a
// typed sign, which then pads it to 01/.
test.each([
  ['1', '1'],
  ['12', '12/'],
  ['123', '12/3'],
  ['1225', '12/25/'],
  ['1/', '01/'],
  ['1/2/2020', '01/02/2020'],
  ['7.4.1999', '07/04/1999'],
  ['01/02/2020abc', '01/02/2020'],
  ['12252020', '12/25/2020'],
  ['a1', 'a1'],
])('the typed date %s shows as %s', (typed, shown) => {
  expect(DATE_FORMAT.edit(typed, '')).toBe(shown)
})

test('a date is formatted key by key, and left alone when something is deleted', () => {
  expect([...'7/4/1999'].reduce((shown, key) => DATE_FORMAT.edit(shown + key, shown), '')).toBe('07/04/1999')
  // The new text doesn't begin with the shown one, so it counts as a deletion. Otherwise the slash
  // would return at once and Backspace couldn't get past it.
  expect(DATE_FORMAT.edit('12', '12/')).toBe('12')
})

test.each([
  ['de', '31.12.1999', ['31121999', '31.12.1999', '31/12/1999', '٣١-١٢-١٩٩٩']],
  ['tr', '04.07.1999', ['4.7.1999', '04071999']],
  ['ar', '31/12/1999', ['31121999', '٣١/١٢/١٩٩٩']],
  ['sv', '1999-12-31', ['19991231', '1999/12/31']],
])('in %s a date is written and read as %s', (language, shown, ways) => {
  const format = dateFormat(language)
  expect(ways.map((typed) => format.edit(typed, ''))).toEqual(ways.map(() => shown))
  expect(format.show(format.store(shown))).toBe(shown)
})

test('a year is read in the digits of every keyboard', () => {
  expect(YEAR_FORMAT.store(YEAR_FORMAT.edit('١٩٦٩', ''))).toBe(YEAR_FORMAT.store('1969'))
})

// February 29 of 2021 would land in March and day 0 in the month before, so the month no longer
// matches. The years 0000 and 0099 must not turn into years of the 1900s.
test.each([
  [
    DATE_FORMAT,
    ['02/29/2024', '02/29/0000', '12/31/0099'],
    ['02/29/2021', '13/01/2020', '00/10/2020', '01/00/2020', '01/02/20200', ''],
  ],
  [YEAR_FORMAT, ['0000', '0042', '1969'], ['196', '19690', '+196', ' 196', '19a9']],
])('valid times come back as typed, and the others aren’t stored (%#)', (format, valid, invalid) => {
  expect(valid.map((text) => format.show(format.store(text)))).toEqual(valid)
  expect(invalid.filter((text) => format.store(text))).toEqual([])
})
