/*
 * Runs shell scripts through runProgram, where exit code 0 means that the script's condition held
 * inside the child process.
 */
import { expect, test } from 'vitest'
import { temporaryFolder } from '../../testServer.ts'
import { runProgram } from './programs.ts'

test.runIf(process.platform === 'linux')(
  'where memory runs out, a conversion ends before the school’s server',
  async () => {
    // The score is set once the shell has started, so the script polls for it.
    const isFirst = 'until [ "$(cat /proc/$$/oom_score_adj)" = 1000 ]; do sleep 0.01; done'
    expect(await runProgram('/bin/sh', ['-c', isFirst], temporaryFolder(), AbortSignal.timeout(20_000))).toBe(0)
  },
  30_000,
)

test.skipIf(process.platform === 'win32')('conversions have their temporary files apart from each other', async () => {
  const folder = temporaryFolder()
  // The shell takes the value after the script as $0.
  expect(await runProgram('/bin/sh', ['-c', '[ "$(dirname "$(mktemp)")" = "$0" ]', folder], folder)).toBe(0)
})
