// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'

// Vitest hoists this above the imports, so the panel and its services get the testing host, whose
// `memory` delivers messages below.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { snapshotServices } from '../../services/captures/snapshotServices.ts'
import { memory } from '../../testing/host.ts'
import { ScreenshotPanel } from './ScreenshotPanel.tsx'

test('a picture counts as taken when it is kept', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  document.body.innerHTML = '<main></main>'
  const root = createRoot(document.querySelector('main')!)
  await act(async () => root.render(<ScreenshotPanel />))
  const screen = document.querySelector<HTMLElement>('.p-icon-capture-screen')!
  // Must be in place before the click, which starts the capture.
  vi.spyOn(snapshotServices.screen, 'capture').mockResolvedValue('data:image/png;base64,AAAA')

  await act(async () => screen.click())
  // 'loading' is also a part of 'loading-success', so this rules out the busy state and the mark
  // alike.
  expect(screen.className).not.toMatch('loading')
  await act(async () => memory.deliver('wheel', 'capture-stored', []))
  expect(screen.className).toMatch('loading-success')
  await act(async () => root.unmount())
})
