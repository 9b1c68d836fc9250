/*
 * Checks which translation and which way of writing dates a system's locale leads to.
 */
import { expect, test } from 'vitest'
import { getAppLocale, getDateLocale } from './locale.ts'

// zh-Hant-CN fits both patterns; the one with "cn" is tried first and wins.
test.each([
  ['de-DE', 'de'],
  ['zh-Hans-SG', 'zh-CN'],
  ['zh-Hant-CN', 'zh-CN'],
  ['zh-TW', 'zh-TW'],
  ['zh-Hant-HK', 'zh-TW'],
  ['zh', 'zh'],
  ['fil-PH', 'fil'],
])('a system in %s gets the texts of %s', (system, app) => {
  expect(getAppLocale(system)).toBe(app)
})

test.each([
  ['en-US', 'en'],
  ['en', 'en'],
  ['en-AU', 'en-GB'],
  ['sv-SE', 'sv'],
])('a system in %s writes dates as in %s', (system, dates) => {
  expect(getDateLocale(system)).toBe(dates)
})
