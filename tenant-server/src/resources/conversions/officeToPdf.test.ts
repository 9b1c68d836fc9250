/*
 * Checks that a conversion whose copying step never ends is rejected with the reason of the signal
 * that stops its turn.
 */
import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '../../testServer.ts'
import { officeToPdf } from './officeToPdf.ts'
import { inTurnWithFolder } from './programs.ts'

vi.mock('./programs.ts', { spy: true })
// This promise never settles, so only the abort can end the race in officeToPdf.
vi.mock('../../work/inWorker.ts', () => ({ inWorker: () => new Promise(() => {}) }))

test('a table that still waits to be read leaves its turn once it is stopped', async () => {
  const stop = new AbortController()
  vi.mocked(inTurnWithFolder).mockImplementation((convert) => convert(temporaryFolder(), stop.signal))
  const printed = officeToPdf('no program', 'table.csv', 'csv')
  stop.abort()
  await expect(printed).rejects.toBe(stop.signal.reason)
})
