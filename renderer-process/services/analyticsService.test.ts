import { beforeEach, expect, test, vi } from 'vitest'
import { memory, told } from '../testing/host.ts'
import { analyticsService } from './analyticsService.ts'

vi.mock('../host.ts', () => import('../testing/host.ts'))

beforeEach(() => {
  told.length = 0
})

test.each([
  ['nobody', null, { userId: '0' }],
  ['a teacher', { id: 't1', tenant: 'https://school.example' }, { userId: 't1', tenant: 'https://school.example' }],
])('what %s does is counted', async (_, user, entry) => {
  memory.shell.windows.shared.set('user', user)
  analyticsService.capture('OPEN_WHITEBOARD')
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(told).toEqual([['usage-entry', { eventType: 'OPEN_WHITEBOARD', boardSerialNumber: '0', ...entry }]])
})
