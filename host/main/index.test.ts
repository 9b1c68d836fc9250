/*
 * Provokes two failures of the host's start with Node.js in the place of the browser. DISPLAY
 * decides which one comes, so it is stubbed before the host starts and reads it.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createHost, DisplayRefused } from './index.ts'

test.runIf(process.platform === 'linux')('a display that nobody serves is told from other failures', async () => {
  vi.stubEnv('DISPLAY', ':59000')
  await expect(startHost()).rejects.toThrow(DisplayRefused)
})

test('a browser that ends at once is told, instead of being waited for', async () => {
  vi.stubEnv('DISPLAY', undefined)
  await expect(startHost()).rejects.toThrow('has ended before it showed a window')
})

function startHost(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'host-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // Node.js knows none of the browser's switches.
  const browserPath = process.execPath
  // `ready` passes a failed start on as its rejection, which is what both tests look at.
  return createHost({ appFolder: folder, dataFolder: folder, version: '1.0.0', browserPath }).app.ready()
}
