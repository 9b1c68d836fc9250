/*
 * Runs Vitest as a child process on a throwaway test file, with one retry and the reporter from
 * second-tries.mjs, and reads the exit code and the printed text.
 */
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

test('a second try helps only against what fails once, and is named', () => {
  const folder = mkdtempSync(join(tmpdir(), 'orvanta-tries-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The counter outlives a try: the first sees 1 and fails, the second sees 2 and passes.
  const tests = `let tries = 0
test('fails once', () => expect(++tries).toBe(2))
test('fails always', () => expect(1).toBe(2))`
  writeFileSync(join(folder, 'a.test.js'), tests)
  const runner = join(import.meta.dirname, '../node_modules/vitest/vitest.mjs')
  const reporters = [`--reporter=${join(import.meta.dirname, 'second-tries.mjs')}`, '--reporter=default']
  const args = [runner, 'run', '--root', folder, '--globals', '--retry=1', ...reporters]
  // Colour codes within the lines would break the pattern below.
  const env = { ...process.env, NO_COLOR: '1' }
  const { status, stdout } = spawnSync(process.execPath, args, { encoding: 'utf8', env })
  expect(status).toBe(1)
  const [, named] = stdout.split('Passed only at the second try:\n')
  // Anchored at both ends, so "fails always" can't be listed in between.
  expect(named).toMatch(/^ +a\.test\.js > fails once\n +expected 1 to be 2.*\n\n Test Files {2}1 failed/)
})
