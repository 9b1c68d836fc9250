/*
 * Runs `Browser` against a shell script in place of a real browser: one test follows further
 * starts around `quit`, the other runs out the wait of `untilRefused` on a faked clock. Both get
 * their process from `startStandIn`. The script never answers over the pipe, so no promise of a
 * window settles here.
 */
import { chmod, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { Browser } from './Browser.ts'

/** Ends when it is told to, as the browser does; a further start finds nobody to hand its window over to, and stays. */
const STAND_IN = `#!/bin/sh
case "$*" in
  *--remote-debugging-pipe*) grep -qz Browser.close <&3 ;;
  *) echo $$ >> "$(dirname "$0")/starts"; exec sleep 60 ;;
esac
`

async function startStandIn() {
  const folder = await mkdtemp(join(tmpdir(), 'browser-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const program = join(folder, 'browser')
  await writeFile(program, STAND_IN)
  await chmod(program, 0o755)
  return { folder, browser: await Browser.start(program, folder, { profile: join(folder, 'profile') } as never) }
}

test.skipIf(process.platform === 'win32')('no further start of the browser outlives it', async () => {
  const { folder, browser } = await startStandIn()
  const size = { width: 200, height: 200 }
  const starts = async () => (await readFile(join(folder, 'starts'), 'utf8')).trim().split('\n').map(Number)
  void browser.openWindow(undefined, size, false)
  // The read fails until the script has made the file, and is tried again. `exec` keeps the
  // process id, so the number noted is the sleeper's own.
  const [start] = await vi.waitFor(starts, 5000)

  const quitting = browser.quit()
  // `quit` has set `isEnding` before its first await, so this wish starts nothing.
  void browser.openWindow(undefined, size, false)
  await quitting
  await vi.waitFor(() => expect(() => process.kill(start!, 0)).toThrow('ESRCH'), 5000)
  expect(await starts()).toHaveLength(1)
})

test.skipIf(process.platform === 'win32')('a browser that nobody may steer is named at last', async () => {
  const { browser } = await startStandIn()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const refusal = browser.untilRefused().catch(String)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(await refusal).toContain('The rules of this computer')
  // `quit`'s timer for SIGKILL is faked too and doesn't fire: the script must end by reading
  // `Browser.close`.
  await browser.quit()
})
