// @vitest-environment jsdom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { Referrer } from '#foundation/routing/Referrer.ts'
import Pages from './routes.tsx'

// Only the routing matters here, so the main page draws nothing.
vi.mock('#frame/MainPage.tsx', () => ({ MainPage: () => null }))

test('whoever opens their homework’s quiz when the sign-in has ended comes back to it by signing in', async () => {
  await render(<Pages />)
  await act(async () => {
    // Listens before navigating, so that the event is not missed. The timeout lets the other
    // listeners of the same event run first.
    const move = new Promise((resolve) => addEventListener('popstate', () => setTimeout(resolve), { once: true }))
    AppRouter.navigate('/self-paced-assessment/17/7')
    await move
  })
  // The page is loaded lazily, so the refusal may come later than the move.
  await vi.waitFor(() => expect(Referrer.refused).toBe('/self-paced-assessment/17/7'))
})
