// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { PopoverMenu } from './PopoverMenu.tsx'
import { placeDropdown } from './placeDropdown.ts'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// PopoverMenu creates a ResizeObserver when it mounts, and jsdom has none.
vi.stubGlobal(
  'ResizeObserver',
  class {
    observe() {}
    disconnect() {}
  },
)

test('Back closes an open menu, and leaves the page where it is', async () => {
  // History moves finish later, so each step waits for popstate; the listener is added before the
  // move so as not to miss it.
  const go = (move: () => void) =>
    act(async () => {
      const moved = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
      move()
      await moved
    })
  // Two pages, so that a Back the menu didn't take would show as 'classes' instead of 'quiz'.
  for (const path of ['classes', 'quiz']) await go(() => AppRouter.navigate(path))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Unmounts the menu, as an owner would on closing.
  const close = vi.fn(() => root.unmount())
  await act(async () =>
    root.render(
      <PopoverMenu anchor={() => new DOMRect()} place={placeDropdown} onClose={close}>
        Copy
      </PopoverMenu>,
    ),
  )
  await go(() => history.back())
  await vi.waitFor(() => expect([close.mock.calls.length, AppRouter.route]).toEqual([1, 'quiz']))
})
