/*
 * Follows one log file through its life in a temporary folder: plain lines, hidden secrets, error
 * causes, terminal output and the change to a new file. The steps build on one another, as they
 * share the file and the stopped clock.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { logService } from '#common/LogService.ts'
import { MemoryShell } from '../testing/memoryShell.ts'
import { keepLog, logTerminal } from './logFile.ts'

test('errors and warnings become lines of one file, which starts anew when it is full', () => {
  // Months count from 0, so 8 is September. The expected lines show the time without padding, as
  // 7:5:3:42.
  vi.useFakeTimers({ now: new Date(2026, 8, 1, 7, 5, 3, 42) })
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-log-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'orvanta.log')
  keepLog(new MemoryShell().shell, file)
  // An object that contains itself can't be turned into JSON, so its plain string form is
  // expected.
  const circle: { self?: unknown } = {}
  circle.self = circle
  logService.info('WheelWindow -> init')
  logService.warn('Tenant', { id: 1 }, null, 3)
  logService.error('circle', circle)
  expect(readFileSync(file, 'utf8')).toBe('7:5:3:42 Tenant {"id":1} null 3 \n7:5:3:42 circle [object Object] \n')

  // Secrets are hidden by key at any depth shown here, while the login id stays readable.
  logService.warn({ userLoginId: 'marin', deviceAccessToken: 'b7e1', nested: [{ password: 'marble42' }] })
  expect(readFileSync(file, 'utf8')).toContain(
    '{"userLoginId":"marin","deviceAccessToken":"…","nested":[{"password":"…"}]}',
  )

  logService.error(new Error('fetch failed', { cause: new Error('the school’s name is unknown') }))
  expect(readFileSync(file, 'utf8')).toMatch(/Error: fetch failed.*because of Error: the school’s name is unknown/)

  // Stubbed before logTerminal runs, so that its effect on the console ends with the stub.
  vi.stubGlobal('console', { error: vi.fn(), warn: vi.fn() })
  logTerminal()
  console.error('Windows -> open', new Error('net::ERR_CERT_AUTHORITY_INVALID'))
  vi.unstubAllGlobals()
  expect(readFileSync(file, 'utf8')).toMatch(/Windows -> open Error: net::ERR_CERT_AUTHORITY_INVALID/)

  // Fills the file to 1 MiB, so the next line must open a new one and leave the old beside it.
  writeFileSync(file, 'x'.repeat(1_048_576))
  logService.warn('new')
  expect(readFileSync(file, 'utf8')).toBe('7:5:3:42 new \n')
  expect(readdirSync(folder).sort()).toEqual(['orvanta.log', 'orvanta.log.old'])
})
