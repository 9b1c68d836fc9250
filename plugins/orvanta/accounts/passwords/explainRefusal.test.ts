/*
 * Compares explainRefusal with the texts in root for a bare code, a dotted key, a failed request,
 * a TypeError and an unknown error. The last gets the default text, because an Error's message
 * isn't among its enumerable values and nothing else is found.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { root } from '#strings/root.ts'
import { explainRefusal } from './explainRefusal.ts'

const TEXTS = root.security.errorCodes

test.each([
  ['a code of the sign-in at a provider', 'USER_CANCELLED', TEXTS.USER_CANCELLED],
  ['a key of the back-end', 'error.login.bad.credentials', TEXTS['error.login.bad.credentials']],
  ['an ended sign-in', new FailedRequest(401, '{"errorMsgKeys":["SESSION_INVALID"]}'), TEXTS.SESSION_INVALID],
  ['a missing network', new TypeError('Failed to fetch'), TEXTS.GATEWAY_TIMEOUT],
  ['something else', new Error('?'), TEXTS.default],
])('explains %s', (_, refusal, text) => {
  Object.assign(lang, root)
  expect(explainRefusal(refusal)).toBe(text)
})
