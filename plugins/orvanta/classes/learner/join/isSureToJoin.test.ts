// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { isSureToJoin } from './isSureToJoin.ts'

// The dialog's texts are read from `lang` when it is asked for, so they must be filled in first.
Object.assign(lang, texts)

// If Enter had closed the dialog, the answer would have been settled before the press on yes, and
// could not come out as true.
test('Enter, pressed once more than the code needs, is no answer', async () => {
  const answer = isSureToJoin('Science 5')
  const dialog = await vi.waitFor(() => document.querySelector('[role=alertdialog]')!.closest('section')!)
  for (const type of ['keydown', 'keyup'])
    dialog.dispatchEvent(new KeyboardEvent(type, { key: 'Enter', bubbles: true }))
  dialog.querySelector<HTMLElement>('[data-answer=yes] button')!.click()
  expect(await answer).toBe(true)
})
