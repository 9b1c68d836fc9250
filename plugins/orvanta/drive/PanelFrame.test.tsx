// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { PanelFrame } from './PanelFrame.tsx'

// React expects this flag wherever act is used, and warns without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// The frame reads its default cancel text from lang even when it shows no cancel button, so the
// strings must be there before the first render.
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
  // An inert body is found by closest, so null means that the field still takes words.
  expect(place.querySelector('input')!.closest('[inert]') === null).toBe(staysOpen)
  await act(() => page.unmount())
})

test('what is typed at once takes the place of a given name', async () => {
  // Unlike above, the place must be in the document, since an element outside it can't become the
  // active one.
  const place = document.body.appendChild(document.createElement('main'))
  const page = createRoot(place)
  await act(() =>
    page.render(
      <PanelFrame title="Properties" focusesField>
        <input defaultValue="Empty Lesson" />
      </PanelFrame>,
    ),
  )
  expect(document.activeElement).toBe(place.querySelector('input'))
  // The selection runs from 0 to 12, the whole name.
  expect(place.querySelector('input')).toMatchObject({ selectionStart: 0, selectionEnd: 'Empty Lesson'.length })
  await act(() => page.unmount())
})
