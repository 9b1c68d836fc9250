// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

// Vitest lifts this above the imports, so signOut and its services already load with the host
// whose memory the test fills.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { readSettings } from '#main-process/settings.ts'
import { shareSettings } from '#main-process/shareSettings.ts'
import { tenantService } from '../../services/tenantService.ts'
import { memory } from '../../testing/host.ts'
import { signOut } from './signOut.ts'

test.each([
  ['hears of it', true],
  ['can’t be reached', false],
])('whoever signs out while the school %s is signed out at clouds and outside providers, too', async (_, answers) => {
  shareSettings(memory.shell, readSettings({}))
  tenantService.tenant = 'https://riverside.example'
  memory.shell.services.provide('school-requests', ['shell'], () => ({
    request: async () => {
      if (!answers) throw new Error('Nobody answers')
      return { status: 200, body: { data: {} } }
    },
  }))
  // Both must return promises, as signOut chains a catch to each call.
  const [clearSession, clearOtherSites] = [vi.fn(async () => {}), vi.fn(async () => {})]
  memory.shell.services.provide('cookies', ['shell'], () => ({ clearSession, clearOtherSites }))
  await signOut()
  expect(clearOtherSites).toHaveBeenCalledExactlyOnceWith('https://riverside.example')
  // signOut clears the session itself just in its catch branch, so a rejected request leads to one
  // call and an answered one to none.
  expect(clearSession).toHaveBeenCalledTimes(answers ? 0 : 1)
})
