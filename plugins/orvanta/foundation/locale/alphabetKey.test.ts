/*
 * Checks for which languages `findAlphabet` builds an alphabet of their own, and for which it
 * returns nothing.
 */
import { expect, test } from 'vitest'
import { findAlphabet } from './alphabetKey.ts'

test('where names sort as in English, lists go by the names that the database has sorted already', () => {
  // "*" is no language tag, so `formatLocale` turns it into "en-US".
  const own = ['en', 'en-GB', 'de', 'fr', '*', 'pl', 'sv', 'tr'].filter(findAlphabet)
  expect(own).toEqual(['pl', 'sv', 'tr'])
})
