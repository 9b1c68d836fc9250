// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { PanelFrame } from './PanelFrame.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
Object.assign(lang, root)

test.each([
  ['a form that closes once it is sent takes no more words meanwhile', false],
  ["a builder's, which stays, goes on taking them", true],
])('%s', async (_, staysOpen) => {
  const place = document.createElement('main')
  const page = createRoot(place)
  await act(() =>
    page.render(
      <PanelFrame title="Properties" submitText="Save" staysOpen={staysOpen} isBusy>
        <input />
      </PanelFrame>,
    ),
  )
  expect(place.querySelector('input')!.closest('[inert]') === null).toBe(staysOpen)
  await act(() => page.unmount())
})
