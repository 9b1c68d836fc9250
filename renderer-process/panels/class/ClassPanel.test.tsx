// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'

// Vitest hoists this above the imports, so the panel and its services get the in-memory host that
// the test also steers through `memory`.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { memory } from '../../testing/host.ts'
import { ClassPanel } from './ClassPanel.tsx'

const SCIENCE = { sessionToken: 'token', sectionId: 'science' }
/**
 * A null section stands for a session without a class, unlike an empty answer, where no session
 * runs.
 */
const GUESTS = { sessionToken: 'token', sectionId: null }
const maya = { mode: 'learner', userToken: 'maya' }

// Columns: the case, the session the school reports, its users, the wishes expected after the
// first press, and the text expected in the question.
test.each([
  ['begins with it when no session runs', {}, [], ['section/maths'], ''],
  ['goes on with it when it runs', { ...SCIENCE, sectionId: 'maths' }, [], ['section/maths'], ''],
  ['asks before it ends another one that the wheel has not heard of', SCIENCE, [], [], 'Science 5'],
  ['asks before it ends one without a class, in which somebody is', GUESTS, [maya], [], 'Session without a class'],
  ['replaces one that nobody has joined', GUESTS, [], ['section/maths'], ''],
])('a press on a class %s', async (_, running, users, opened, asked) => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  // Keyed by the last part of the request's address, which is how the fake school below finds its
  // answer.
  const answers: Record<string, unknown> = {
    getLoggedInUserSections: [
      { id: 'former', title: 'Maths 5B', displayName: 'Maths 5B (K3M7Q)' },
      { id: 'maths', title: 'Maths 5B', displayName: 'Maths 5B (MATH5)' },
      { id: 'science', title: 'Science 5', displayName: 'Science 5' },
    ],
    getUserSessionToken: running,
    getusers: { users },
  }
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async ({ url }) => ({ status: 200, body: { data: answers[url.split('/').at(-1)!] } }),
  }))
  const wishes: string[] = []
  memory.shell.services.provide('session-windows', ['shell'], () => ({
    openSession: async (_tenant: string, wish: string) => {
      wishes.push(wish)
      memory.addWindow('presenter-session')
      // The timer lets `openSession` return before the window reports that it is ready.
      setTimeout(() => memory.shell.windows.events.emit('session-window-ready', { ok: true }))
    },
  }))
  document.body.innerHTML = '<main></main>'
  const root = createRoot(document.querySelector('main')!)
  onTestFinished(() => act(() => root.unmount()))
  const handleStarted = vi.fn()
  // No `sessionState` is passed, so the panel knows of no session and each press goes through the
  // start request.
  await act(async () => root.render(<ClassPanel isOnline onClassSessionStarted={handleStarted} />))
  const press = (text: string) =>
    act(async () =>
      [...document.querySelectorAll<HTMLElement>('button')].find((it) => it.textContent?.includes(text))!.click(),
    )
  await press('Maths 5B (MATH5)')
  const question = () => document.querySelector('[role=alertdialog]')?.textContent ?? ''
  // The wanted class must lead the question and the running session's name must follow it, as in
  // "Maths 5B" and then "Science 5".
  const named = asked ? expect.stringMatching(`^Maths 5B.*${asked}`) : ''
  await vi.waitFor(() => expect([wishes, question()]).toEqual([opened, named]))
  // Where a question is expected, `opened` is empty, so the callback must not have run yet.
  await vi.waitFor(() => expect(handleStarted).toHaveBeenCalledTimes(opened.length))
  if (!asked) return
  await press('Change class')
  // Consent repeats the request with `isReplacing`, which shows as the suffix of the wish.
  await vi.waitFor(() => expect(wishes).toEqual(['section/maths/replacing']))
})
