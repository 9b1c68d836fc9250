/*
 * Checks that a key leads to the school's text, whether it comes in a whole answer or alone, and
 * that other failures give the fallback.
 */
import { expect, test } from 'vitest'
import { root } from '#strings/root.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { lang } from '../locale/lang.ts'
import { FailedRequest } from '../rest/request.ts'
import { explain } from './showRefusal.ts'

const { noRoom } = MESSAGE_KEYS
const full = root.security.errorCodes[noRoom]

test.each([
  ['the whole answer', new FailedRequest(409, JSON.stringify({ errorMsgKeys: [noRoom] })), full],
  ['its first key', noRoom, full],
  ['a broken connection', new TypeError('Failed to fetch'), 'Not saved'],
  ['words of the page’s own', 'Unknown Error', 'Not saved'],
])('a failure is explained by what the school says of it: %s', (_, failure, text) => {
  // Texts are looked up at each call, so they must be there before `explain` runs.
  Object.assign(lang, root)
  expect(explain(failure, 'Not saved')).toBe(text)
})
