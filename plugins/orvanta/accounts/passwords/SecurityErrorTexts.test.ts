/*
 * Runs getErrorTexts over a table of inputs, from a bare key to a failed request, and compares the
 * one string that comes out with the texts in root. The expected texts are read from the same
 * object that is copied into lang, so rewording one doesn't break a row.
 */
import { beforeAll, expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { root } from '#strings/root.ts'
import { SecurityErrorTexts } from './SecurityErrorTexts.ts'

const TEXTS = root.security.errorCodes
const LOCKED = TEXTS['security.login.userLocked']
const WRONG = TEXTS['error.login.bad.credentials']

// getErrorTexts looks up lang.security.errorCodes at the time of the call, so the texts have to be
// in place before the first row runs.
beforeAll(() => void Object.assign(lang, root))

test.each([
  ['a key', 'security.login.userLocked', LOCKED],
  ['a record with a key', { error: 'security.login.userLocked' }, LOCKED],
  ['a key without a text', 'error.of.tomorrow', 'error.of.tomorrow'],
  ['a plain text', 'core.error', 'core.error'],
  ['nothing', '', TEXTS.default],
  ['an envelope', { errorMsgKeys: ['security.login.userLocked', 'Call the office.'] }, `${LOCKED} Call the office.`],
  ['an envelope that says it twice', { errorMsgKeys: ['a b', 'a b'] }, 'a b'],
  ['lists in a list', [['security.login.userLocked'], ['error.login.bad.credentials']], `${LOCKED} ${WRONG}`],
  ['a record of fields', { userId: ['error.login.bad.credentials'] }, WRONG],
  ['entries that say nothing', [null, 7, ''], TEXTS.default],
  ['a refused request', new FailedRequest(401, '{"errorMsgKeys":["error.login.bad.credentials"]}'), WRONG],
  ['a request without an answer', new FailedRequest(0), TEXTS.default],
])('says what %s means', (_, value, text) => {
  expect(SecurityErrorTexts.getErrorTexts(value)).toBe(text)
})
