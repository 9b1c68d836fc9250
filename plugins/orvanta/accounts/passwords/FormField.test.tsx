// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { FormField } from './FormField.tsx'
import { FormValidator } from './FormValidator.ts'

test('a phone doesn’t begin a password that is shown with a capital', () => {
  // Components read their texts from the shared lang object, so it is filled before anything is
  // drawn.
  Object.assign(lang, texts)
  // React expects this flag wherever act is used, and warns without it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const page = document.body.appendChild(document.createElement('div'))
  const field = <FormField label="Password" name="password" type="password" icon="" validator={new FormValidator()} />
  act(() => createRoot(page).render(field))
  // The only button in the field is the one that reveals the password.
  act(() => page.querySelector('button')!.click())
  expect(page.querySelector('input')!.type).toBe('text')
  // Matched without regard to case, as the attribute may be written either way in the markup.
  expect(page.innerHTML).toMatch(/autocapitalize="none"/i)
})
