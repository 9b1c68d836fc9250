/*
 * Checks which usage entries reach main for nobody, for a teacher and for a known board. The
 * board's number stays in the service between tests, so the cases that expect '0' must run before
 * the one in which main answers 'B-7'.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { memory, told } from '../testing/host.ts'
import { analyticsService } from './analyticsService.ts'

vi.mock('../host.ts', () => import('../testing/host.ts'))

beforeEach(() => {
  told.length = 0
})

const usageEntries = () => told.filter(([name]) => name === 'usage-entry')

test.each([
  ['nobody', null, { userId: '0', tenant: undefined }],
  ['a teacher', { id: 't1', tenant: 'https://school.example' }, { userId: 't1', tenant: 'https://school.example' }],
])('what %s does is counted', async (_, user, entry) => {
  memory.shell.windows.shared.set('user', user)
  analyticsService.capture('OPEN_WHITEBOARD')
  await vi.waitFor(() =>
    expect(usageEntries()).toEqual([
      ['usage-entry', { eventType: 'OPEN_WHITEBOARD', boardSerialNumber: '0', ...entry }],
    ]),
  )
})

test('entries name the board that main has told', async () => {
  memory.shell.messages.on('serial-number-request', (sender) => sender.send('serial-number', 'B-7'))
  // Asked for outright, because the captures before have used up the one request that capture
  // makes by itself.
  expect(await analyticsService.getBoardSerialNumber()).toBe('B-7')
  analyticsService.capture('START_POLL')
  await vi.waitFor(() => expect(usageEntries()).toMatchObject([['usage-entry', { boardSerialNumber: 'B-7' }]]))
})
