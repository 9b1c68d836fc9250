/*
 * Tries both ways of telling whether a profile is in use: a local server plays the running browser
 * behind `SingletonSocket`, and with `process.platform` mocked, a lock that can or can't be
 * removed does so for Windows.
 */
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { untilProfileIsFree } from './untilProfileIsFree.ts'

test.skipIf(process.platform === 'win32')('a profile is free once the browser before has ended', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'))
  onTestFinished(() => rmSync(profile, { recursive: true }))
  // Without a link there is nobody to wait for.
  await untilProfileIsFree(profile)

  const browser = createServer()
  const calls = vi.fn()
  browser.on('connection', calls)
  const socket = join(profile, 'socket')
  await once(browser.listen(socket), 'listening')
  symlinkSync(socket, join(profile, 'SingletonSocket'))
  const free = vi.fn()
  const waiting = untilProfileIsFree(profile).then(free)
  // One connection is one look at the profile, so a second one shows that the wait goes on while
  // somebody answers.
  await vi.waitFor(() => expect(calls.mock.calls.length).toBeGreaterThan(1))
  expect(free).not.toHaveBeenCalled()
  browser.close()
  await waiting
})

test('on Windows a profile is free at once when only a power cut has left its lock', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'))
  const platform = vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  onTestFinished(() => {
    platform.mockRestore()
    rmSync(profile, { recursive: true })
  })
  const lock = join(profile, 'lockfile')
  writeFileSync(lock, '')
  const start = performance.now()
  await untilProfileIsFree(profile)
  // Far below the 15 seconds of `PATIENCE`, so the lock was removed and not merely waited out.
  expect(performance.now() - start).toBeLessThan(5000)

  // What can't be removed stands for the file of a browser that runs.
  mkdirSync(lock)
  // `rm` without `recursive` fails on a folder, which reads as in use until this timer clears it;
  // returning sooner would leave the lock for the check below to find.
  setTimeout(() => rmSync(lock, { recursive: true }), 100)
  await untilProfileIsFree(profile)
  expect(existsSync(lock)).toBe(false)
})
