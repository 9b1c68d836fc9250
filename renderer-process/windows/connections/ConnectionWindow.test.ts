// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import type { SessionState } from '#common/shell/messages.ts'
import { memory } from '../../testing/host.ts'
import { ConnectionWindow } from './ConnectionWindow.ts'

test('a strip that shrinks as the wheel puts it out of sight comes back with the next session', () => {
  const strip = memory.addWindow('connection')
  strip.setBounds({ x: 100, y: 0, width: 300, height: 258 })
  const before = strip.getBounds()
  ConnectionWindow.hide()
  // The strip's own page hasn't heard of it.
  const known = vi.spyOn(strip, 'getBounds').mockReturnValue(before)
  // Whatever the stale bounds make resize believe, it must not pull the strip back: setHeight
  // names no upper edge, and the height is stored in the shared state in either case.
  ConnectionWindow.resize(300, 87)
  known.mockRestore()
  expect(ConnectionWindow.isVisible()).toBe(false)
  ConnectionWindow.show()
  // The place is the one it was parked from; the height is the stored 87, not the 258 it had when
  // it was hidden.
  expect(strip.getBounds()).toEqual({ x: 100, y: 0, width: 300, height: 87 })
})

test('a strip on the second display stays there during a session, and goes with it', () => {
  const strip = memory.addWindow('connection')
  const { workArea } = memory
  const place = { x: workArea.x + workArea.width + 200, y: 300, width: 300, height: 87 }
  strip.setBounds(place)
  const session = { sessionToken: 't', sessionCode: 'MATH5' } as SessionState
  ConnectionWindow.handleSessionStateUpdated(session)
  // restore returns early for a strip that is seen, so a session update doesn't move it.
  expect(strip.getBounds()).toEqual(place)
  ConnectionWindow.handleSessionStateUpdated(null)
  expect(ConnectionWindow.isVisible()).toBe(false)
  ConnectionWindow.handleSessionStateUpdated(session)
  // restore goes back to the old place only if a display still holds it, and otherwise to the
  // right corner of the wheel's display.
  expect(strip.getBounds().x).toBeLessThan(workArea.x + workArea.width)
})
