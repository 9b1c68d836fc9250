/*
 * Checks which countries `orderRegions` moves to the front for a browser language, and that the
 * others keep their order.
 */
import { expect, test } from 'vitest'
import { orderRegions } from './orderRegions.ts'

const COUNTRIES = ['BE', 'CA', 'GB', 'US'].map((code) => ({ code }))

// "pt-BR" names a country that isn't in the list, so nothing moves.
test.each([
  ['fr-CA', 'CA BE GB US'],
  ['en-gb', 'GB BE CA US'],
  ['de', 'US GB BE CA'],
  ['pt-BR', 'BE CA GB US'],
])('for %s the countries are %s', (language, order) => {
  expect(orderRegions(COUNTRIES, language).map(({ code }) => code)).toEqual(order.split(' '))
})
