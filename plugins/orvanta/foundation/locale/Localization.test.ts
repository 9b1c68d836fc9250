/*
 * Covers the way from a message key to the text a user reads: finding it, filling its parameters
 * and choosing plural forms. The British texts are loaded once before all tests, which then share
 * them through `lang`.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { root } from '#strings/root.ts'
import {
  decodeLang,
  getSentence,
  Localization,
  lang,
  MessageKeys,
  stringFormat,
  translateOptionOrder,
} from './index.ts'

const serverError = root.core.errors.serverError

beforeAll(async () => {
  const { core } = lang
  expect(core).toBeUndefined()
  expect(await Localization.initialize('en-GB')).toBe('en-GB')
})

test('lays the British words over the US English texts, which stay as they are', () => {
  expect(lang.core.lessonBuilder.toolbar.object.colorTooltip).toBe('Colour')
  expect(lang.core.errors.serverError).toBe(serverError)
  expect(root.core.lessonBuilder.toolbar.object.colorTooltip).toBe('Color')
  expect(Object.keys(lang)).toEqual(Object.keys(root))
})

// Just a path that ends in a text is replaced. `core.errors` ends in a record, and
// `core.constructor.name` would reach an inherited property, so both come back as they are.
test.each([
  ['core.errors.serverError', serverError],
  ['core.errors.unknown', 'core.errors.unknown'],
  ['core.errors', 'core.errors'],
  ['core.constructor.name', 'core.constructor.name'],
  ['core', 'core'],
  ['NOT_LOGGED_IN', 'NOT_LOGGED_IN'],
  ['', ''],
])('the message key "%s" reads "%s"', (key, text) => {
  expect(MessageKeys.updateKeyToString(key)).toBe(text)
  expect(decodeLang(key, lang)).toBe(text === key ? undefined : text)
})

// The caller's own list is overwritten, so its keys are gone afterwards; a record is left alone
// and a new one returned.
test('turns lists in place and records into new ones', () => {
  const keys = ['core.errors.serverError', 'UNKNOWN']
  expect(MessageKeys.updateKeyToString(keys)).toBe(`${serverError}<br/>UNKNOWN`)
  expect(keys).toEqual([serverError, 'UNKNOWN'])

  const fields = { name: 'core.errors.serverError', email: ['A', 'B'] }
  expect(MessageKeys.updateKeyToString(fields)).toEqual({ name: serverError, email: 'A<br/>B' })
  expect(fields.name).toBe('core.errors.serverError')
})

// A single value needs no list. Parameters without a value stay visible as `{1}`.
test.each([
  [[3, 12], 'Card 3 of 12'],
  [3, 'Card 3 of {1}'],
])('fills the parameters %j of a message', (values, text) => {
  const key = 'mobile.remote.lessonController.localizedCardPosition'
  expect(MessageKeys.updateKeyToString(key, { [key]: values })).toBe(text)
})

// `$&` has to come out literally, though `String.replace` gives it a meaning in replacement texts.
// An inserted `{1}` is itself filled by the next value, hence `b`.
test.each([
  ['{0} of {1}', [0, 5], '0 of 5'],
  ['{0} of {1}', [3], '3 of {1}'],
  ['{0}{0}|', ['$&'], '$&$&|'],
  ['{0}|', [null], '|'],
  ['{0}', ['{1}', 'b'], 'b'],
])('%s with %j is "%s"', (template, values, text) => {
  expect(stringFormat(template, ...values)).toBe(text)
})

// 22 tells the languages apart: English uses `other` for it, Polish `few`, as for 2.
test.each([
  ['en', '{0, plural, one {# card} other {# cards}} in {1}', '1 card in A, 2 cards in A, 22 cards in A'],
  ['pl', '{0, plural, one {# karta} few {# karty} other {# kart}}', '1 karta, 2 karty, 22 karty'],
])('a number chooses its form in %s', (language, template, texts) => {
  // The plural rules follow the language marked on the page, so a stub is enough to switch them.
  vi.stubGlobal('document', { documentElement: { lang: language } })
  expect([1, 2, 22].map((count) => stringFormat(template, count, 'A')).join(', ')).toBe(texts)
  vi.unstubAllGlobals()
})

test('one and minus one take the singular', () => {
  const pair = { singular: 'card', plural: 'cards' }
  expect([1, -1, 0, 2, 1.5].map((count) => getSentence(count, pair))).toEqual([
    'card',
    'card',
    'cards',
    'cards',
    'cards',
  ])
})

// Positions count from 0: 25 is the last letter, and 26 becomes 26 + 1 = 27.
test('options are lettered, then numbered', () => {
  expect([0, 25, 26].map(translateOptionOrder)).toEqual(['A', 'Z', '27'])
})
