// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'

// Vitest lifts this above the imports, so the modules under test get the test host as well.
vi.mock('../host.ts', () => import('../testing/host.ts'))

import { PingUtil } from '../services/PingUtil.ts'
import { memory } from '../testing/host.ts'
import { NetCheck } from './NetCheck.tsx'

// Strength falls by 1/1024 for each millisecond above 128: 640 ms give 1 - 512/1024 = 0.5. At 1050
// ms that would be 102/1024, just below 0.1, where it stops.
test.each([
  [0, 1],
  [128, 1],
  [129, 0.9990234375],
  [640, 0.5],
  [1049, 0.1005859375],
  [1050, 0.1],
])('%d ms make a strength of %d', (latency, strength) => {
  expect(PingUtil.calStrength(latency)).toBe(strength)
})

test('a school that doesn’t answer shows as a weak connection, told once, until it answers again or the connection is back', async () => {
  vi.useFakeTimers()
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  let status = 503
  const asked: string[] = []
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async ({ url }) => {
      asked.push(url)
      return { status, body: '' }
    },
  }))
  memory.addWindow('wheel')
  memory.shell.windows.shared.set('tenant', 'https://school.example')
  const onStrengthDidChange = vi.fn()
  const root = createRoot(document.body)
  // The longest period between pings is six minutes, so pass(6) lets at least one more go out,
  // while pass(0) only lets the first one settle.
  const pass = (minutes: number) => act(() => vi.advanceTimersByTimeAsync(minutes * 60_000))
  await act(async () => root.render(<NetCheck onStrengthDidChange={onStrengthDidChange} />))
  await pass(0)
  expect(document.body.textContent).toContain('5000 ms')
  await pass(6)
  // The second request reports what the first one measured: a 503 counts as 5000 ms.
  expect(asked[1]).toMatch(
    /^https:\/\/school\.example\/fundara\/request\/ping\?r=0[.\d]*&source=desktop&version=[\d.]+&latency=5000$/,
  )
  // Still weak after the second ping, yet told once.
  expect(onStrengthDidChange.mock.calls).toEqual([[true]])
  status = 200
  await pass(6)
  expect(document.body.textContent).toBe('')
  expect(onStrengthDidChange.mock.calls).toEqual([[true], [false]])

  status = 503
  await pass(6)
  // Losing the connection stops the timer; having it back pings at once, so pass(0) is enough to
  // hide the warning.
  for (const isLost of [true, false]) {
    status = 200
    await act(async () => root.render(<NetCheck {...{ isLost, onStrengthDidChange }} />))
    await pass(0)
  }
  expect(document.body.textContent).toBe('')
  act(() => root.unmount())
})
