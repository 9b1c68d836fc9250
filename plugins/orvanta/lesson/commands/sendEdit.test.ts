// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { root as texts } from '#strings/root.ts'
import { POLL_REFUSALS } from '#tenant-server/contract/polls.ts'
import { sendEdit } from './sendEdit.ts'

// Fills the shared text object that the notices read at run time.
Object.assign(lang, texts)

// The first row's key is read from the response's JSON body; the others reject with a plain
// string.
test.each([
  [
    new FailedRequest(403, '{"errorMsgKeys":["error.too.much.sent"]}'),
    texts.security.errorCodes['error.too.much.sent'],
  ],
  [POLL_REFUSALS.tooLong, texts.learner.poll.refusals.tooLong],
  ['The card is full.', 'The card is full.'],
])('an edit that is refused with %o tells why, in words', async (failure, text) => {
  await sendEdit(() => Promise.reject(failure), { type: 'any' })
  expect(document.querySelector('.ov-notice')?.textContent).toBe(text)
  // The query takes the first notice in the document, so one left over would be read by the next
  // row.
  clearNotices()
})
