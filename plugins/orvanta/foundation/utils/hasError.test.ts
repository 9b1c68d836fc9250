/*
 * Checks that hasError finds a message key in a bare string, in a list and inside a response, and
 * that another key, a network error or undefined doesn't match. One row holds the key's text
 * instead, so the locale is loaded first.
 */
import { beforeAll, expect, test } from 'vitest'
import { root } from '#strings/root.ts'
import { Localization } from '../locale/index.ts'
import { hasError } from './hasError.ts'

const key = 'core.errors.serverError'

beforeAll(() => Localization.initialize('en-US'))

test.each([
  ['a rejection by its first key', key, true],
  ['an answer with the key', { errorMsgKeys: ['OTHER', key] }, true],
  ['a request whose keys are texts by now', { responseJSON: { errorMsgKeys: [root.core.errors.serverError] } }, true],
  ['another key', { errorMsgKeys: ['OTHER'] }, false],
  ['a lost connection', new TypeError('Failed to fetch'), false],
  ['nothing', undefined, false],
])('%s', (_, failure, expected) => {
  expect(hasError(failure, key)).toBe(expected)
})
