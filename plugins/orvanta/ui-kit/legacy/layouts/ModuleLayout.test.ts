// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { root } from '#strings/root.ts'
import { ModuleLayout } from '../legacy/layouts/ModuleLayout.tsx'

Object.assign(lang, root)

const goBack = () =>
  new Promise((resolve) => {
    window.addEventListener('popstate', () => setTimeout(resolve), { once: true })
    AppRouter.back()
  })

test('Back leaves the dialog over the details, then the details, and where the list shows beside them the page', async () => {
  // Nothing has a size here.
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{}] as never)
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
  const dialog = document.body.appendChild(document.createElement('div'))
  dialog.className = 'ov-base-modal-underlay'
  window.addEventListener('keydown', ({ key }) => key === 'Escape' && dialog.remove(), { once: true })
  await goBack()
  expect([dialog.isConnected, areDetailsShown()]).toEqual([false, true])
  await goBack()
  expect([areDetailsShown(), AppRouter.route]).toEqual([false, 'drive'])

  layout.openDetailPanel()
  BaseComponent.pageResolution = LARGE
  await goBack()
  await vi.waitFor(() => expect(AppRouter.route).toBe(''))
  layout.destroy()
})
