// @vitest-environment jsdom
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { FetchClient } from '../rest/FetchClient.ts'
import { initializeLocale } from './initializeLocale.ts'
import { LocaleStore } from './LocaleStore.ts'

/**
 * Changes the address without loading a page, so the store reads the new one from the same
 * document.
 */
const open = (address: string) => history.replaceState(null, '', `/orvanta/${address}`)

beforeEach(() => open(''))

describe.each([
  ['inside the shell', true],
  ['in a browser', false],
])('the address %s', (_, isLocal) => {
  // The query goes before the hash. An empty value and a lone `%`, which `decodeURIComponent`
  // throws on, both count as no request and fall through to the browser's language.
  test.each([
    ['?lang=de', 'de'],
    ['?ovdURL=true&lang=en-GB#!/class?lang=fr', 'en-GB'],
    ['#!/class?lang=fr/', 'fr'],
    ['?lang=zh%2DTW', 'zh-TW'],
    ['?ovdURL=true#!/class?lang=fr', 'pt-BR'],
    ['?lang=', 'pt-BR'],
    ['?lang=%', 'pt-BR'],
    ['?language=fr', 'pt-BR'],
  ])('%s gives %s', async (address, locale) => {
    vi.spyOn(navigator, 'language', 'get').mockReturnValue('pt-BR')
    // The echo is cut at the first comma and its region put in capitals, giving `pt-BR` like
    // `navigator.language`; so one table serves both ways of starting.
    vi.spyOn(FetchClient, 'get').mockResolvedValue({ data: { 'accept-language': 'pt-br,pt;q=0.9' } })
    open(address)
    expect((await LocaleStore.initializeLocale(isLocal)).locale).toBe(locale)
    expect(LocaleStore.locale).toBe(locale)
  })
})

// Just the first two parts of a tag count, so `en-gb-oed` becomes `en-GB`. An empty header or `*`
// leaves an empty text, which the default replaces.
test.each([
  [{ 'Accept-Language': 'fr-ca,fr;q=0.8' }, 'fr-CA'],
  [{ 'accept-language': 'en-gb-oed' }, 'en-GB'],
  [{ 'accept-language': 'de;q=0.9' }, 'de'],
  [{ 'accept-language': '' }, 'en-US'],
  [{ 'accept-language': '*' }, 'en-US'],
  [{}, 'en-US'],
  [undefined, 'en-US'],
])('the header echo %j gives %s', async (data, locale) => {
  vi.spyOn(FetchClient, 'get').mockResolvedValue({ data })
  expect((await LocaleStore.initializeTenantLocale()).locale).toBe(locale)
})

test('choosing never fails', async () => {
  vi.spyOn(FetchClient, 'get').mockRejectedValue('GATEWAY_TIMEOUT')
  expect((await LocaleStore.initializeTenantLocale()).locale).toBe('en-US')
})

// Columns two and three can differ: `en-AU` has no texts of its own and gives `en`, while the page
// is marked `en-GB`.
test.each([
  [undefined, 'en', 'en', false],
  ['en-GB', 'en-GB', 'en-GB', false],
  ['en-AU', 'en', 'en-GB', false],
  ['en', 'en', 'en', false],
  ['zh-HK', 'zh', 'en', false],
  ['zh-TW', 'zh-TW', 'zh-TW', false],
  ['he', 'he', 'en', false],
  ['ar-EG', 'ar', 'ar', true],
])('for %s the language is %s, that of the page %s, right to left: %s', (locale, language, shown, isRightToLeft) => {
  // The rows share one document, so class and direction are set afresh; `large` shows that classes
  // already there survive.
  document.body.className = 'large'
  document.documentElement.dir = ''
  LocaleStore.locale = locale
  initializeLocale()
  expect(LocaleStore.getLanguageId()).toBe(language)
  expect(document.documentElement.lang).toBe(shown)
  expect(document.documentElement.dir).toBe(isRightToLeft ? 'rtl' : '')
  expect(document.body.className).toBe(isRightToLeft ? 'large ov-body lang-rtl rtl' : 'large ov-body')
})
