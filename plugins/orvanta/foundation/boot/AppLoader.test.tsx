// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { AppLoader } from './AppLoader.tsx'

test('a window of the desktop shell keeps its place in the history, and nothing else', async () => {
  Object.assign(globalThis, { desktop: DesktopBridge })
  // Somebody has to be signed in as far as the bridge can tell; the loaders below do nothing.
  Object.assign(DesktopBridge, { loginService: { isAuthenticated: () => true } })
  // `from` stands for what an earlier page has left. Booting must drop it, yet keep `routePlace`
  // and the hash.
  history.replaceState({ routePlace: 2, from: 'drive' }, '', '#!/classes')
  const load = () => Promise.resolve()
  // All three loaders resolve at once, so only the order of the stages is left to run.
  await render(<AppLoader localeLoader={load} userLoader={load} appLoader={load} render={() => 'Classes'} />)
  expect([document.body.textContent, location.hash, history.state]).toEqual([
    'Classes',
    '#!/classes',
    { routePlace: 2 },
  ])
  // The icons come with the second frame.
  await vi.waitFor(() => expect(document.querySelector('[data-without-icons]')).toBeNull())
})
