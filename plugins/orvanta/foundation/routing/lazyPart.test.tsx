// @vitest-environment happy-dom
import { Suspense } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { lazyPart } from './lazyPart.ts'

test('a part that can’t be loaded is told in its place, and what is written beside it stays', async () => {
  // Keeps the expected failure out of the test's output.
  vi.spyOn(console, 'error').mockReturnValue()
  const Missing = lazyPart<() => null>(() => Promise.reject(new Error('broken')))
  const part = (
    <Suspense>
      <Missing />
    </Suspense>
  )
  await render(
    <form>
      <input defaultValue="Rainy day" />
      {part}
    </form>,
  )
  // The button comes from the `LoadFailure` that `lazyPart` resolves to in place of the rejected
  // piece. React therefore sees no error, and the input beside it is never taken away.
  await vi.waitFor(() => expect(document.querySelector('form [role=alert] button')?.textContent).toBe('Try again'))
  expect(document.querySelector('input')?.value).toBe('Rainy day')
})
