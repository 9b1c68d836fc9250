// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ModuleContainer } from './ModuleContainer.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

/**
 * Ignores its layoutRole, which is there for the container to read from the element.
 */
const Notes = (_: { layoutRole: string }) => 'Notes'

// closed is how often a pane or panel was told to close, and route is where the router stands
// after Back.
test.each([
  { does: 'closes a pane that lies over the page', isLarge: false, closed: 1, route: 'quiz' },
  { does: 'closes a panel that covers the pane beside it', covers: 'primary', isLarge: true, closed: 1, route: 'quiz' },
  { does: 'leaves a page with a pane beside it', isLarge: true, closed: 0, route: 'classes' },
] as const)('Back $does', async ({ isLarge, closed, route, ...panel }) => {
  // Gives every media query the same answer; the EventTarget lets listeners be added to it.
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: isLarge }))
  // Serves both overlays, so the count doesn't tell which of them was closed.
  const close = vi.fn()
  const go = (move: () => void) =>
    act(async () => {
      // The move ends with a popstate event that comes later. Listening starts before the move, so
      // the event can't be missed.
      const change = new Promise((resolve) => window.addEventListener('popstate', resolve, { once: true }))
      move()
      await change
    })
  // Leaves classes behind quiz in the history, so that Back has a page to go to.
  for (const path of ['classes', 'quiz']) await go(() => AppRouter.navigate(path))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () =>
    root.render(
      <ModuleContainer
        showCollapsible
        promptable={'covers' in panel && panel.covers}
        handlePrimaryColOverlayDidClick={close}
        onPromptableOverlayDidClick={close}
      >
        <Notes layoutRole={ModuleContainer.LAYOUT.SECONDARY} />
      </ModuleContainer>,
    ),
  )
  await go(() => history.back())
  // The way back to a page that stays ends a moment later.
  await vi.waitFor(() => expect(history.state.masked).toBe(undefined))
  expect([close.mock.calls.length, AppRouter.route]).toEqual([closed, route])
  // The cases share one window, so this container has to be gone before the next case navigates.
  await act(async () => root.unmount())
})
