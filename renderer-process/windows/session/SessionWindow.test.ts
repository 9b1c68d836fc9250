// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { WINDOW_ID } from '#common/shell/windowId.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { presenterSessionCallbackService } from '../../services/presenterSessionCallbackService.ts'
import { memory } from '../../testing/host.ts'
import { readSessionState, SessionRefusal, SessionWindow } from './SessionWindow.ts'

/**
 * The two waits in the way of a poll: reaching the school and starting. Both are settled at first.
 * A test that needs silence assigns new resolvers onto the same object, whose promise the manager
 * reads at each call.
 */
const connection = { promise: Promise.resolve(), resolve: () => {} }
const start = { promise: Promise.resolve(), resolve: () => {} }
const manager = {
  state: { sessionToken: 't' },
  reachSchool: () => connection.promise,
  startPoll: vi.fn(() => start.promise),
  stopActivity: vi.fn(async () => {}),
}

const openPage = () => memory.addWindow(WINDOW_ID.SESSION)

beforeEach(() => {
  openPage()
  vi.useFakeTimers()
  // The manager's mocks are shared by all tests here, so their calls have to be counted afresh.
  vi.clearAllMocks()
  memory.shell.windows.shared.set('sessionState', manager.state)
  presenterSessionCallbackService.setManager(manager as never, String)
})
afterEach(() => void vi.useRealTimers())

// Each row names the wait that stays silent, then the expected calls of startPoll and
// stopActivity. If the school isn't reached, the poll must not start even later (0, 0); if the
// start itself hangs, it has been called and must be undone once (1, 1).
test.each([
  ['before it begins, never begins', connection, 0, 0],
  ['while it begins, is taken back', start, 1, 1],
])('a poll that was told to have failed because the network is silent %s', async (_, silent, started, stopped) => {
  Object.assign(silent, withResolvers<void>())
  // Caught at once, so that the rejection has a handler when the timers below bring it about.
  const outcome = SessionWindow.startPoll('yes-no-other', undefined, {}, 0).catch((error) => error)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await outcome).toBeInstanceOf(SessionRefusal)
  // The network answers only after the refusal. Advancing by 0 then lets the waiting callbacks run
  // before the calls are counted.
  silent.resolve()
  await vi.advanceTimersByTimeAsync(0)
  expect([manager.startPoll.mock.calls.length, manager.stopActivity.mock.calls.length]).toEqual([started, stopped])
})

test('the class’s drawings don’t cross the windows with every answer', () => {
  const responses = [{ from: 'maya', jsonAnswer: { components: [] } }]
  presenterSessionCallbackService.handleStateChange({ sessionToken: 't', sessionActivity: { responses } })
  expect(readSessionState().sessionActivity?.responses).toEqual([{ from: 'maya' }])
})

test('who waits for a session’s page learns at once that it has closed, and leaves the next one alone', async () => {
  // Keeps reachSchool pending for the whole test, so nothing can succeed by way of the school.
  Object.assign(connection, withResolvers<void>())
  const closeSession = vi.fn(async () => {})
  const windows = { openSession: async () => void openPage(), closeSession }
  memory.shell.services.provide('session-windows', ['shell'], () => windows)
  const outcomes = [
    SessionWindow.startSession({ classId: null, tenant: '', isReplacing: true }),
    SessionWindow.pauseActivity(),
  ]
  // Handlers are attached before the page closes, so neither rejection goes unhandled; a success
  // would show up as some other text than failed.
  const failures = outcomes.map((outcome) => outcome.then(String, () => 'failed'))
  await vi.advanceTimersByTimeAsync(0)
  memory.shell.windows.get(WINDOW_ID.SESSION)!.close()
  // The next session's page is open before the failures are looked at, so a start that cleaned up
  // after itself with closeSession would hit the wrong session.
  openPage()
  expect(await Promise.all(failures)).toEqual(['failed', 'failed'])
  expect(closeSession).not.toHaveBeenCalled()
})
