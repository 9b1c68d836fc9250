// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import HelpList from './HelpList.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// The component reads `lang`, so it must hold the same texts that the cases expect.
Object.assign(lang, texts)

// The title of a case is also its keyword. `HelpVideoStore` keeps answers by keyword, so separate
// names keep one case from seeing what another has loaded.
test.each([
  ['a page without help', async () => Response.json({ data: [] }), texts.core.help.empty],
  ['a fault of the school', async () => new Response('', { status: 500 }), texts.core.loadFailure.description],
])('%s is told', async (keyword, answer, text) => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(window, 'fetch').mockImplementation(answer)
  const holder = document.createElement('div')
  await act(async () => createRoot(holder).render(<HelpList keyword={keyword} />))
  await vi.waitFor(() => expect(holder.textContent).toBe(text))
})
