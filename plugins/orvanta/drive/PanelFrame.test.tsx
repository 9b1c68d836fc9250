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
  ['a form that closes once it is sent takes no more words meanwhile', 'Save', false],
  ["a builder's, which stays, goes on taking them", undefined, true],
])('%s', async (_, submitText, takesWords) => {
  const place = document.createElement('main')
  const page = createRoot(place)
  await act(() =>
    page.render(
      <PanelFrame title="Properties" submitText={submitText} isBusy>
        <input />
      </PanelFrame>,
    ),
  )
  expect(place.querySelector('input')!.closest('[inert]') === null).toBe(takesWords)
  await act(() => page.unmount())
})
