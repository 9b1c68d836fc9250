// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { memory } from '../../testing/host.ts'
import { ConnectionWindow } from './ConnectionWindow.ts'

test('a strip that shrinks as the wheel puts it out of sight comes back with the next session', () => {
  const strip = memory.addWindow('connection')
  strip.setBounds({ x: 100, y: 0, width: 300, height: 258 })
  const before = strip.getBounds()
  ConnectionWindow.hide()
  // The strip's own page hasn't heard of it.
  const known = vi.spyOn(strip, 'getBounds').mockReturnValue(before)
  ConnectionWindow.resize(300, 87)
  known.mockRestore()
  expect(ConnectionWindow.isVisible()).toBe(false)
  ConnectionWindow.show()
  expect(strip.getBounds()).toEqual({ x: 100, y: 0, width: 300, height: 87 })
})
