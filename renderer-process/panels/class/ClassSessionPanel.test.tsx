// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'

// Hoisted above the imports, so the panel is loaded with the in-memory host in place.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { memory } from '../../testing/host.ts'
import { SessionRefusal } from '../../windows/session/SessionWindow.ts'
import { ClassSessionPanel } from './ClassSessionPanel.tsx'

test('who wants no question before the end of a session decides that for no colleague', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  // A choice left over from an earlier run would skip the first question.
  localStorage.clear()
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async () => ({ status: 200, body: { data: {} } }),
  }))
  document.body.innerHTML = '<main></main>'
  const root = createRoot(document.querySelector('main')!)
  onTestFinished(() => act(() => root.unmount()))
  const stop = vi.fn(async () => {})
  // The user is set before the render, and the key forces a fresh mount. Without it, the checkbox
  // state of the first teacher would live on in the second one's panel.
  const openAs = (id: string) => {
    memory.shell.windows.shared.set('user', { id })
    const panel = <ClassSessionPanel key={id} sessionState={{ sessionToken: 'token' }} onClassSessionStop={stop} />
    return act(async () => root.render(panel))
  }
  const press = (selector: string) => act(async () => document.querySelector<HTMLElement>(selector)!.click())
  const endButton = '.class-session-panel__actions .caution'

  // Maya's first press opens the question, the checkbox stores her choice, and the confirmation
  // makes the first stop. Her next press stops at once, which makes two.
  await openAs('maya')
  await press(endButton)
  await press('[role=alertdialog] [type=checkbox]')
  await press('[role=alertdialog] .caution')
  await press(endButton)
  expect(stop).toHaveBeenCalledTimes(2)

  // Ravi has stored nothing, so the count stays at two and the question is open instead.
  await openAs('ravi')
  await press(endButton)
  expect(stop).toHaveBeenCalledTimes(2)
  expect(document.querySelector('[role=alertdialog]')).not.toBeNull()
})

test('a class that a colleague polls is taken over only after a question', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  const asked: string[] = []
  // `isPolling` is what makes the press ask; an idle colleague's class would be taken over
  // directly.
  let colleague: object = { sessionToken: 'hers', teacherName: 'Maya Lindqvist', isPolling: true }
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async ({ url }) => {
      asked.push(url.split('/').at(-1)!)
      // From here on the school finds no colleague, so the look that follows the takeover makes
      // the note vanish.
      if (url.endsWith('takeOver')) colleague = {}
      return { status: 200, body: { data: url.endsWith('findColleague') ? colleague : {} } }
    },
  }))
  document.body.innerHTML = '<main></main>'
  const root = createRoot(document.querySelector('main')!)
  onTestFinished(() => act(() => root.unmount()))
  // The `classId` is needed, because a session without a class shows no colleague note.
  const panel = <ClassSessionPanel classId="science" sessionState={{ sessionToken: 'token' }} />
  await act(async () => root.render(panel))
  const note = () => document.querySelector('.class-session-panel__colleague')
  await vi.waitFor(() => expect(note()?.textContent).toContain('Maya Lindqvist'))
  await act(async () => note()!.querySelector('button')!.click())
  await vi.waitFor(() => expect(document.querySelector('[role=alertdialog]')).not.toBeNull())
  // The press has looked for the colleague again by now, but nothing may be taken over before the
  // confirmation.
  expect(asked).not.toContain('takeOver')
  await act(async () => document.querySelector<HTMLElement>('[role=alertdialog] .caution')!.click())
  // Waits, since the note goes only after both the takeover and the new look have been answered.
  await vi.waitFor(() => expect(note()).toBeNull())
  expect(asked).toContain('takeOver')
})

test('a press that fails while the connection is lost says why', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  document.body.innerHTML = '<main></main>'
  const root = createRoot(document.querySelector('main')!)
  onTestFinished(() => act(() => root.unmount()))
  const sessionState = { sessionToken: 'token', isReconnecting: true }
  // The lost connection is put into the shared state as well as the props, so code that reads
  // either one sees the same session.
  memory.shell.windows.shared.set('sessionState', sessionState)
  // The refusal carries no reason of its own, so the expected text has to come from the state of
  // the connection.
  const pause = () => Promise.reject(new SessionRefusal())
  await act(async () => root.render(<ClassSessionPanel sessionState={sessionState} onClassSessionPause={pause} />))
  // The first button among the actions is the one that pauses, as the session isn't paused.
  await act(async () => document.querySelector<HTMLElement>('.class-session-panel__actions button')!.click())
  expect(document.body.textContent).toContain('Your school can’t be reached')
})
