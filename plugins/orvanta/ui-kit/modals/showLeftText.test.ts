// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { showLeftText } from './showLeftText.tsx'

// The window reads its labels from `lang` when it is shown, so the texts must be there before.
Object.assign(lang, texts)

/**
 * `dispatchEvent` gives false once a listener has prevented the event, which only a cancelable one
 * allows.
 */
const asksBeforeLeaving = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

test('the only copy of a text holds its page until somebody closes it', async () => {
  showLeftText('<p>My idea</p>', 'The lesson is over.')
  await expect.poll(() => document.querySelector('.ov-question')?.textContent).toContain('My idea')
  expect(asksBeforeLeaving()).toBe(true)
  document.querySelector<HTMLElement>('[data-answer="close"] button')?.click()
  await expect.poll(() => document.querySelector('.ov-question')).toBeNull()
  // Closing unmounts the window, and its `beforeunload` listener goes with it.
  expect(asksBeforeLeaving()).toBe(false)
})
