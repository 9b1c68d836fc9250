import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocket } from 'ws'
import { COLLABORATION_ROOT, EVENT_BUS } from '../../../contract/paths.ts'
import { Transport } from './Transport.ts'

test('a socket that has to wait sends no more before all that came has had its turn', async () => {
  const waiting: (() => void)[] = []
  const taken: string[] = []
  const inTurn = (work: () => void) => new Promise<void>((end) => waiting.push(() => end(work())))
  const listener = { take: (text: string) => taken.push(text), inTurn, end: () => {}, isLoggedIn: () => true }
  const transport = new Transport({ welcome: () => listener, isAllowed: () => true, complain: () => {} })
  const server = createServer()
  transport.attach(server)
  onTestFinished(() => {
    transport.close()
    server.close()
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}${COLLABORATION_ROOT}${EVENT_BUS.path}/1/a/websocket`)
  await once(socket, 'message')

  const sent = Array.from({ length: 20_000 }, (_, index) => `${index}`)
  for (const text of sent) socket.send(JSON.stringify([text]))
  let most = 0
  while (taken.length < sent.length) {
    most = Math.max(most, waiting.length)
    waiting.shift()?.()
    await setImmediate()
  }
  expect(taken).toEqual(sent)
  // What one packet holds.
  expect(most).toBeLessThan(7000)
})
