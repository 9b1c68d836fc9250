// @vitest-environment happy-dom
import { act, lazy, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { LoadBoundary } from './LoadBoundary.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

test('what can’t be fetched is told in its place, and the rest stays', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The rejection becomes an error thrown where Missing is drawn, which the nearest boundary above
  // it catches.
  const Missing = lazy(() => Promise.reject(new Error('no network')))
  const holder = document.createElement('div')
  // Until the rejection arrives Missing suspends, which LoadBoundary doesn't catch, so a Suspense
  // has to stand around it.
  const page = (
    <Suspense>
      <h1>The lesson</h1>
      <LoadBoundary>
        <Missing />
      </LoadBoundary>
    </Suspense>
  )
  await act(async () => createRoot(holder).render(page))
  expect(holder.textContent).toContain('The lesson')
  expect(holder.querySelector('[role=alert] button')?.textContent).toBe('Try again')
})
