/*
 * Tries `findBrowser` on empty executable files in a temporary folder made anew for each test,
 * with the environment stubbed to point there and restored afterwards.
 */
import { chmodSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findBrowser } from './find-browser.mjs'

let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'browsers '))
})

afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

function program(path: string, mode = 0o755): string {
  const file = join(folder, path)
  mkdirSync(join(file, '..'), { recursive: true })
  writeFileSync(file, '')
  chmodSync(file, mode)
  return file
}

test.runIf(process.platform === 'linux')('the chosen browser wins, then Chromium, wherever on PATH it stands', () => {
  const edge = program('first/microsoft-edge')
  const chromium = program('second/chromium')
  // Edge stands in the earlier folder, yet Chromium is found: the search tries one name in all
  // folders before it goes on to the next name.
  vi.stubEnv('PATH', [join(folder, 'first'), join(folder, 'second')].join(delimiter))
  // An empty path counts as none chosen, whatever this computer has set.
  vi.stubEnv('CHROMIUM_PATH', '')
  expect(findBrowser()).toBe(chromium)

  vi.stubEnv('CHROMIUM_PATH', edge)
  expect(findBrowser()).toBe(edge)
})

test('a chosen browser that is missing is not replaced by another one', () => {
  vi.stubEnv('CHROMIUM_PATH', join(folder, 'gone'))
  expect(findBrowser()).toBeUndefined()
})
