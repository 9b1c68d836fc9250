/*
 * Runs a Transport on a real local server and connects real sockets to it, since pausing and
 * unread bytes depend on the network's own buffers. Each test replaces some of the listener's
 * functions to watch or hold back the bus, and slows one side down: the readers, the turns or the
 * senders.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { COLLABORATION_ROOT, EVENT_BUS } from '../../../contract/paths.ts'
import { HeldMemory } from '../../http/HeldMemory.ts'
import { type Line, type Listener, Outgoing } from './Line.ts'
import { Transport } from './Transport.ts'

const MB = 1024 * 1024

async function startTransport(welcome: (line: Line) => Partial<Listener>, memory = new HeldMemory()) {
  const usual: Listener = { take: () => {}, inTurn: (work) => void work(), end: () => {}, kindOf: () => 'guest' }
  const transport = new Transport({
    welcome: (line) => ({ ...usual, ...welcome(line) }),
    isAllowed: () => true,
    complain: () => {},
    memory,
  })
  const server = createServer()
  transport.attach(server)
  onTestFinished(() => {
    transport.close()
    memory.close()
    server.close()
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  return async () => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}${COLLABORATION_ROOT}${EVENT_BUS.path}/1/a/websocket`)
    // The server sends its first message at the end of its welcome, so from here on the line is
    // known and its handlers are in place.
    await once(socket, 'message')
    return socket
  }
}

test('a card takes its room once for all the phones of a class, and who has left more unread before goes', async () => {
  const lines: Line[] = []
  const ended: Line[] = []
  const connect = await startTransport(
    (line) => {
      lines.push(line)
      return { end: () => ended.push(line) }
    },
    new HeldMemory(20 * MB),
  )
  for (let count = 0; count < 4; count++) (await connect()).pause()
  const [hoarder, ...phones] = lines
  for (let count = 0; count < 2; count++) hoarder!.write(new Outgoing('a'.repeat(5 * MB)))
  // Shared by three phones, the card counts 13 / 3, so about 4.3 MB for each, against the
  // hoarder's 10 MB. Together that is 23 MB, more than the 20 given. Counted in full, each phone
  // would seem to hold more than the hoarder. All stay below the 16 MB at which a line is refused
  // by itself.
  const card = new Outgoing('a'.repeat(13 * MB))
  for (const phone of phones) phone.write(card)
  await vi.waitFor(() => expect(ended).toEqual([hoarder]))
})

test('a socket that has to wait sends no more before all that came has had its turn', async () => {
  const waiting: (() => void)[] = []
  const taken: string[] = []
  const inTurn = (work: () => void) => new Promise<void>((end) => waiting.push(() => end(work())))
  const connect = await startTransport(() => ({ take: (text) => taken.push(text), inTurn }))
  const socket = await connect()

  // As long as a page's own.
  const sent = Array.from({ length: 5000 }, (_, index) => `${index}`.padEnd(200))
  for (const text of sent) socket.send(JSON.stringify([text]))
  let most = 0
  while (taken.length < sent.length) {
    most = Math.max(most, waiting.length)
    // Only one turn is given in each round of the event loop, which leaves the server time to read
    // on. If the socket weren't paused, far more would pile up, and beyond 1000 waiting texts the
    // connection would be cut.
    waiting.shift()?.()
    await setImmediate()
  }
  expect(taken).toEqual(sent)
  // What one packet holds.
  expect(most).toBeLessThan(500)
})

test('of long messages from many sockets, only some pieces come at a time', async () => {
  const memory = new HeldMemory()
  let came = 0
  // Nothing is written to these lines, so this counts only what arrives. The lines are a guest's,
  // as staff wouldn't have to wait between the pieces.
  memory.grow = (bytes) => {
    came += bytes
  }
  const taken: string[] = []
  const connect = await startTransport(() => ({ take: (text) => taken.push(text) }), memory)
  const sockets = await Promise.all(Array.from({ length: 30 }, connect))

  for (const socket of sockets) socket.send(JSON.stringify(['a'.repeat(3 * MB)]))
  let [before, most] = [came, 0]
  while (taken.length < sockets.length) {
    await setImmediate()
    most = Math.max(most, came - before)
    before = came
  }
  expect(most).toBeLessThan(4 * MB)
}, 30_000)
