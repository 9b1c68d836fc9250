// @vitest-environment happy-dom
import { act, createContext, useContext } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LegacyView } from './core/LegacyView.tsx'
import { LegacyViewRenderer, type LegacyViewRendererProps } from './LegacyViewRenderer.tsx'

/**
 * The default differs from the value that `show` provides, so a view rendered outside the screen's
 * own React tree would read "none" and fail the test.
 */
const Topic = createContext('none')
const Reader = () => <b>{useContext(Topic)}</b>

class Page extends LegacyView {
  override _tplContent() {
    return (
      <p>
        {this.get('title')} <Reader />
      </p>
    )
  }
}

let root: ReturnType<typeof createRoot>

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  document.body.replaceChildren()
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
afterEach(() => vi.unstubAllGlobals())

const show = (props: LegacyViewRendererProps) =>
  act(async () =>
    root.render(
      <Topic value="fractions">
        <LegacyViewRenderer {...props} />
      </Topic>,
    ),
  )

// The three ways to hand over the class: directly, as the default export of a loaded module, or as
// the loaded value itself.
test.each<[string, LegacyViewRendererProps]>([
  ['a class', { controller: Page }],
  ['a loaded module', { load: async () => ({ default: Page }) }],
  ['a loaded class', { load: async () => Page }],
])('shows the view of %s as a part of the screen, as long as the screen lasts', async (_, props) => {
  // Returns the flag as it stands at the moment of the call, so the check below proves that the
  // view was already rendered by then, not merely later.
  const onComponentDidLoad = vi.fn((view: LegacyView) => view.isRenderComplete)
  await show({ ...props, config: { title: 'About' }, onComponentDidLoad })
  // The callback comes after the view's own asynchronous rendering, which may outlast `act`.
  await vi.waitFor(() => expect(onComponentDidLoad).toHaveReturnedWith(true))
  expect(document.body.textContent).toBe('About fractions')
  await act(async () => root.render(null))
  // The mock still holds the view after the screen has gone, so this shows that unmounting has
  // torn it down.
  expect(onComponentDidLoad.mock.lastCall?.[0].view).toBeUndefined()
})

test('tells that loading has failed', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await show({ load: () => Promise.reject(new Error('offline')) })
  expect(document.querySelector('[role=alert]')?.textContent).toContain('Check your connection')
})

test('mounts nothing when the screen has gone meanwhile', async () => {
  const onComponentDidLoad = vi.fn()
  // Assigned as soon as `load` is called, since a promise runs its executor at once. The test can
  // then deliver the class after the screen has been removed.
  let arrive!: (view: unknown) => void
  const init = vi.spyOn(Page.prototype, 'init')
  await show({ load: () => new Promise((resolve) => (arrive = resolve)), onComponentDidLoad })
  await act(async () => root.render(null))
  await act(async () => arrive(Page))
  // Neither list has a call: the late class is dropped before a view is even created.
  expect([init.mock.calls, onComponentDidLoad.mock.calls]).toEqual([[], []])
})
