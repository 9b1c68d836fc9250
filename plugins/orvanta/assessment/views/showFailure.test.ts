// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { root } from '#strings/root.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { showFailure } from './showFailure.ts'

// Without this, the notice would not have the texts that the cases below expect.
Object.assign(lang, root)

// The first case has a known key and gets its own text; the second has none and falls back on the
// default.
test.each([
  ['a full school', { errorMsgKeys: [MESSAGE_KEYS.noRoom] }, root.security.errorCodes[MESSAGE_KEYS.noRoom]],
  ['a lost connection', new TypeError('Failed to fetch'), root.assessmentBuilder.saveFailed],
])('the teacher is told of %s', (_, reason, text) => {
  // Registered first, so the notice is removed even when the expectation fails and can't be found
  // by the next case.
  onTestFinished(clearNotices)
  vi.spyOn(console, 'warn').mockReturnValue()
  showFailure('test', reason)
  expect(document.querySelector('.ov-notice')?.textContent).toBe(text)
})
