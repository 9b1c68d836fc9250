/*
 * Checks FOREIGN_RIGHTS together with the host's mayTell, for a page in the window
 * presenter-session. Each row is one thing the page tries to say and whether it may.
 */
import { expect, test } from 'vitest'
import { mayTell } from '#host/main/windows/Windows.ts'
import type { FromPage } from '#host/wire.ts'
import { FOREIGN_RIGHTS } from './shareSettings.ts'

const event = (name: string): FromPage => ({ type: 'event', name, args: [] })
const message = (name: string, to?: string): FromPage => ({ type: 'message', name, args: [], to })
const act = (id: string, what: 'show' | 'close'): FromPage => ({ type: 'window', id, action: { do: what }, write: 1 })

// The page may close its own window, but the whiteboard it may merely show. The message
// results-viewer-hide passes although FOREIGN_RIGHTS doesn't name it; it has no addressee here.
test.each([
  [event('session-state'), true],
  [event('local-image-insert'), false],
  [message('results-viewer-hide'), true],
  [message('whiteboard-poll-results-start', 'whiteboard'), true],
  [message('user-selected-file', 'wheel'), false],
  [act('presenter-session', 'close'), true],
  [act('whiteboard', 'show'), true],
  [act('whiteboard', 'close'), false],
  [act('wheel', 'show'), false],
])('whether the page of the class session may say %j: %s', (said, isAllowed) => {
  expect(mayTell({ windowId: 'presenter-session' }, said, FOREIGN_RIGHTS)).toBe(isAllowed)
})
