// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { root } from '#strings/root.ts'
import { ModuleLayout } from './ModuleLayout.tsx'

// The Back button's text is looked up at core.header.backTo while a layout is drawn, so the
// strings have to be in place before the first render.
Object.assign(lang, root)

/**
 * The listener is added before the step back because popstate arrives asynchronously. The timeout
 * then lets the other popstate listeners finish before the test goes on.
 */
const goBack = () =>
  new Promise((resolve) => {
    window.addEventListener('popstate', () => setTimeout(resolve), { once: true })
    AppRouter.back()
  })

test('Back closes details that cover their list, and leaves the page where the two stand side by side', async () => {
  // One object answers all three size queries and matches, so a single change event runs the
  // handler of each.
  const screen = Object.assign(new EventTarget(), { matches: true })
  vi.stubGlobal('matchMedia', () => screen)
  const { SMALL, LARGE } = BaseComponent.RESOLUTION
  BaseComponent.pageResolution = LARGE
  location.hash = '#!/drive'
  await vi.waitFor(() => expect(AppRouter.hasHistory).toBe(true))
  const layout = new ModuleLayout()
  await layout.render(document.body)
  const areDetailsShown = () => layout.contentContainerDOM!.classList.contains('column-right-focused')

  layout.openDetailPanel()
  // The device is turned.
  BaseComponent.pageResolution = SMALL
  screen.dispatchEvent(new Event('change'))
  await goBack()
  expect([areDetailsShown(), AppRouter.route]).toEqual([false, 'drive'])

  // The step is added while the list is covered. On the large page the same step declines, so Back
  // leaves the route.
  layout.openDetailPanel()
  BaseComponent.pageResolution = LARGE
  await goBack()
  await vi.waitFor(() => expect(AppRouter.route).toBe(''))
  layout.destroy()
})
