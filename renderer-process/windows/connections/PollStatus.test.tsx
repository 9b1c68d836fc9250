// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'

// Vitest lifts this call above the imports, so the modules below already get the host kept in
// memory.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import type { SessionActivity } from '#common/shell/messages.ts'
import { memory } from '../../testing/host.ts'
import { SessionRefusal, SessionWindow } from '../session/SessionWindow.ts'
import { PollStatus } from './PollStatus.tsx'

/**
 * The token makes it an assessment, and one student still at work is enough for Stop to ask.
 */
const QUIZ: Partial<SessionActivity> = { assessmentToken: 'quiz', unrespondedUsers: { maya: {} } }
/**
 * Positions in the button list that mayStop hands to the dialog.
 */
const [CANCEL, STOP] = [0, 1] as const

// After the activity come the button the dialog reports, the expected questions and the expected
// stops. The last two rows would answer Cancel, so their one stop shows that the dialog had no
// say.
test.each<[string, Partial<SessionActivity>, number, number, number]>([
  ['leaves an assessment alone when its teacher has only slipped', QUIZ, CANCEL, 1, 0],
  ['ends an assessment once its teacher is sure', QUIZ, STOP, 1, 1],
  ['asks nothing once everybody has finished', { ...QUIZ, unrespondedUsers: {} }, CANCEL, 0, 1],
  ['asks nothing about a poll', { unrespondedUsers: { maya: {} } }, CANCEL, 0, 1],
])('the strip’s Stop %s', async (_, running, answer, questions, stops) => {
  const activity: SessionActivity = { status: 'STARTED', ...running }
  const state = { sessionToken: 'token', assessmentName: 'Fractions', sessionActivity: activity }
  // mayStop reads the shared state rather than the component's property, so the activity has to
  // stand in both.
  memory.shell.windows.shared.set('sessionState', state)
  const message = vi.fn(async () => answer)
  memory.shell.services.provide('dialogs', ['shell'], () => ({ message }))
  const stopActivity = vi.spyOn(SessionWindow, 'stopActivity').mockResolvedValue(undefined)
  // Runs after a failed expectation too, so the spy doesn't leak into the next test.
  onTestFinished(() => stopActivity.mockRestore())
  await press('Stop', activity)
  expect([message.mock.calls.length, stopActivity.mock.calls.length]).toEqual([questions, stops])
})

test('a press on the strip that fails says why, as nobody sees a tooltip at a touch display', async () => {
  memory.shell.windows.shared.set('sessionState', { sessionToken: 'token', isReconnecting: true })
  const notify = vi.fn()
  memory.shell.services.provide('system', ['shell'], () => ({ notify }))
  const pauseActivity = vi.spyOn(SessionWindow, 'pauseActivity').mockRejectedValue(new SessionRefusal())
  onTestFinished(() => pauseActivity.mockRestore())
  await press('Pause', { status: 'STARTED' })
  // The title is the text of the pressed button, which is Pause because the activity is started,
  // not paused.
  expect(notify.mock.calls).toEqual([[{ title: 'Pause', message: expect.stringContaining('can’t be reached') }]])
})

/** Presses a button of the strip, and waits until it has done its work. */
async function press(name: string, activity: SessionActivity): Promise<void> {
  // Tells React that updates are wrapped in act; without it React warns about each one.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  document.body.innerHTML = '<main></main>'
  const root = createRoot(document.querySelector('main')!)
  onTestFinished(() => act(async () => root.unmount()))
  await act(async () => root.render(<PollStatus activity={activity} studentsCount={1} />))
  const button = document.querySelector<HTMLElement>(`[aria-label="${name}"]`)!
  await act(async () => button.click())
  // The button is busy while its request runs, so without this wait the mocks could be checked too
  // early.
  await vi.waitFor(() => expect(button.getAttribute('aria-busy')).toBeNull())
}
