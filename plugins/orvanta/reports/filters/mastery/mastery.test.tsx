// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { root } from '#strings/root.ts'

// The strings have to be in the shared `lang` before the gallery's modules run, which is why the
// gallery is imported dynamically below: a static import would be evaluated ahead of this line.
Object.assign(lang, root)
const { default: gallery } = await import('./mastery.gallery.tsx')

test('the history lists the steps that are done, and going back to the first hides those of the second', async () => {
  // React expects this flag wherever `act` is used, and logs warnings without it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.spyOn(RestClient, 'handle').mockResolvedValue({ data: [] })
  const holder = document.body.appendChild(document.createElement('div'))
  const page = createRoot(holder)
  onTestFinished(() => act(() => page.unmount()))
  const Wizard = gallery.MasteryReportHistory!
  const press = (selector: string) => act(async () => holder.querySelector<HTMLElement>(selector)!.click())
  const history = () =>
    [...holder.querySelectorAll('.wizard-history-item > :first-child')].map((one) => one.textContent)

  await act(async () => page.render(<Wizard log={() => () => {}} />))
  expect(history()).toEqual([])
  await press('.wizard-content > .ov-button')
  // By `followWizard` an entry appears once its step is passed. Step 2 has two criteria, so
  // leaving it adds both at once.
  await press('.wizard-content > .ov-button')
  expect(history()).toEqual(['Report Name step 1', 'Date Range step 2', 'Performance Band step 2'])
  // The selector's first match is the entry of step 1.
  await press('.wizard-history-item')
  expect(history()).toEqual(['Report Name step 1'])
})
