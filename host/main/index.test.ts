import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createHost } from './index.ts'

test('a browser that ends at once is told, instead of being waited for', async () => {
  vi.stubEnv('DISPLAY', undefined)
  const folder = mkdtempSync(join(tmpdir(), 'host-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // Node.js knows none of the browser's switches.
  const host = createHost({ appFolder: folder, dataFolder: folder, version: '1.0.0', browserPath: process.execPath })
  await expect(host.app.ready()).rejects.toThrow('has ended before it showed a window')
})
