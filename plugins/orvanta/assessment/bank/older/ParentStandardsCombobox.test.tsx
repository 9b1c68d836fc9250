// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { bankPickers } from './bankPickers.tsx'
import { PARENT_STANDARD_CHANGED } from './ParentStandardsCombobox.tsx'

// Fills the shared object in place, so that the modules that have already imported it see the
// texts.
Object.assign(lang, texts)

test('a standard that is found by its code is told once', async () => {
  // React warns about `act` in an environment that doesn't set this flag.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const page = document.body.appendChild(document.createElement('div'))
  const told = vi.fn()
  // Listens above the picker's own element, so the event must bubble to be heard.
  page.addEventListener(PARENT_STANDARD_CHANGED, (event) => told((event as CustomEvent).detail))
  const Standards = bankPickers['ov-activity-parent-standards-combobox']
  const data = [
    { id: 's1', code: '3.NF.A.1' },
    { id: 's2', code: '3.NF.A.2' },
  ]
  await act(async () => createRoot(page).render(<Standards aria-label="Standard" data={data} />))
  const field = page.querySelector('input')!
  await act(async () => field.focus())
  // Fits only '3.NF.A.2', and only if case is ignored.
  await act(async () => typeText(field, 'a.2'))
  await act(async () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })))
  // One call with one argument: a choice raised twice would fail here.
  expect(told.mock.calls).toEqual([[{ id: ['s2'] }]])
  vi.unstubAllGlobals()
})
