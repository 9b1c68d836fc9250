// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { clearNotices, showNotice } from './showNotice.ts'

// This spares lasting notices, so a test that shows one has to end it itself.
afterEach(clearNotices)

/**
 * A notice's text includes that of its action button, hence "Deleted.Undo" below; the close button
 * holds only an icon and adds nothing.
 */
const texts = () => [...document.querySelectorAll('.ov-notice')].map((notice) => notice.textContent)

test('a notice goes by its time, its button or with all others, and tells so once', () => {
  vi.useFakeTimers()
  const onHidden = vi.fn()
  showNotice({ text: 'first', timeout: 1000, onHidden })
  showNotice({ text: 'second', timeout: 0, onHidden })
  showNotice({ text: 'third', timeout: 0, onHidden })
  vi.advanceTimersByTime(1000)
  expect(texts()).toEqual(['second', 'third'])
  // The first button on the page is the close button of "second", which has no action.
  document.querySelector<HTMLButtonElement>('.ov-notice button')?.click()
  expect(texts()).toEqual(['third'])
  clearNotices()
  vi.runAllTimers()
  // Three calls for three notices: hiding one that is already gone does nothing.
  expect([texts(), onHidden.mock.calls.length]).toEqual([[], 3])
})

test('what still lasts is told until it is over, whatever else clears the page', () => {
  const end = showNotice({ text: 'No connection. Trying again …', isLasting: true })
  showNotice({ text: 'Saved.' })
  clearNotices()
  expect(texts()).toEqual(['No connection. Trying again …'])
  end()
  expect(texts()).toEqual([])
})

test('the same thing said again stands there once, but each button stays', () => {
  const action = { text: 'Undo', onClick: () => undefined }
  for (const text of ['Saved.', 'Deleted.', 'Saved.']) showNotice({ text })
  for (let count = 0; count < 2; count++) showNotice({ text: 'Deleted.', action })
  // The second "Saved." removes the first and is appended at the end, so "Deleted." now leads.
  // Notices with a button neither replace others nor are replaced.
  expect(texts()).toEqual(['Deleted.', 'Saved.', 'Deleted.Undo', 'Deleted.Undo'])
})

test('several messages stand below each other, and nothing else in them is taken for markup', () => {
  showNotice({ text: 'Enter a name.<br/><img src=x onerror=alert(1)>' })
  expect(document.querySelector('.ov-notice img')).toBeNull()
  expect(texts()).toEqual(['Enter a name.\n<img src=x onerror=alert(1)>'])
})
