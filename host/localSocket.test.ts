/*
 * Runs the socket functions against real sockets in a temporary folder that each test gets anew.
 * Servers are collected as they are opened, so that they can be closed before their folder is
 * removed.
 */
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import type { Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ask, listenAt, socketAddress } from './localSocket.ts'

let folder: string
const servers: Array<Server | undefined> = []

async function listen(address: string, name: string): Promise<boolean> {
  // The name in the answer shows which of several servers has heard the question.
  const server = await listenAt(address, (question) => `${name} heard ${question}`)
  servers.push(server)
  return server !== undefined
}

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'socket-'))
})

afterEach(() => {
  // `splice(0)` empties the list as well, so the next test doesn't close these again. A failed
  // attempt to listen has left undefined there.
  for (const server of servers.splice(0)) server?.close()
  rmSync(folder, { recursive: true })
})

test('one process has the address; the next one can only ask it', async () => {
  const address = socketAddress(folder, 'one')
  expect(await ask(address, 'anybody?')).toBeUndefined()
  expect(await listen(address, 'first')).toBe(true)
  expect(await listen(address, 'second')).toBe(false)
  expect(await ask(address, 'plan.lesson')).toBe('first heard plan.lesson')
})

test.skipIf(process.platform === 'win32')(
  'the place of a process that was killed is taken over, by one of two that start at once',
  async () => {
    const address = socketAddress(folder, 'one')
    // SIGKILL gives the process no chance to remove its socket file, so the address exists but
    // nobody answers. With `-e`, the first extra argument is `argv[1]`.
    const dies = `require('net').createServer().listen(process.argv[1], () => process.kill(process.pid, 'SIGKILL'))`
    spawnSync(process.execPath, ['-e', dies, address])
    const taken = await Promise.all([listen(address, 'next'), listen(address, 'last')])
    // Which of the two wins is open, so the results are sorted before they are compared.
    expect(taken.toSorted()).toEqual([false, true])
  },
)

test('a question that can’t be answered ends nothing but itself', async () => {
  const address = socketAddress(folder, 'one')
  servers.push(await listenAt(address, async (question) => JSON.parse(question)))
  // `JSON.parse` throws here. The connection is then ended without text, which arrives as an empty
  // answer, and the same server still answers the next question.
  expect(await ask(address, 'nonsense')).toBe('')
  expect(await ask(address, '"sense"')).toBe('sense')
})

test('a folder with a long name has an address too', async () => {
  // The folder's name alone has 160 characters, above the limit of 100 bytes for a socket file, so
  // outside Windows the address moves to the system's temporary folder. The long folder needn't
  // exist.
  expect(await listen(socketAddress(join(folder, 'long'.repeat(40)), 'one'), 'first')).toBe(true)
})
