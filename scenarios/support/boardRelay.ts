import { readFile } from 'node:fs/promises'
import { createServer } from 'node:https'
import type { Socket } from 'node:net'
import { join } from 'node:path'
import { createServer as createBus } from 'sockjs'
import { WebSocketServer } from 'ws'
import { listen } from './listen.ts'

const EVENT_ADDRESS = 'brannsystem.event'

/** A page that has found the relay. */
interface Visitor {
  protocol: string
  since: number
  send(event: string): void
}

export type BoardRelay = Awaited<ReturnType<typeof startBoardRelay>>

/** Stands in for the relay of an interactive board's driver, at a free port. */
export async function startBoardRelay() {
  const identity = await readFile(join(import.meta.dirname, 'unknown-site.pem'))
  const server = createServer({ key: identity, cert: identity })
  const lines = new Set<Socket>()
  const relay = {
    port: 0,
    /** An older relay speaks by the event bus only. */
    takesSockets: true,
    /** What pages have sent to the relay's address for commands, oldest first. */
    commands: [] as string[],
    visitors: [] as Visitor[],
    /** The ids of the handsets that it reports when asked. Without a list, the story answers. */
    handsets: undefined as number[] | undefined,
    /** Tells the page that came last of an event. */
    send: (...fields: (string | number)[]) => relay.visitors.at(-1)!.send(fields.join(',')),
    cutLines: () => {
      for (const line of lines) line.destroy()
    },
    close: () => {
      relay.cutLines()
      server.close()
    },
  }
  const note = ({ address, body }: { address: string; body: string }) => {
    if (address === 'brannsystem.api') relay.commands.push(body)
    if (body === 'question,devices' && relay.handsets) relay.send('relay', 'questionDevices', ...relay.handsets)
  }

  const sockets = new WebSocketServer({ noServer: true })
  server.on('secureConnection', (line) => {
    lines.add(line)
    line.on('close', () => lines.delete(line))
  })
  server.on('upgrade', (request, line, head) => {
    if (request.url !== '/') return
    if (!relay.takesSockets) {
      line.destroy()
      return
    }
    sockets.handleUpgrade(request, line, head, (socket) => {
      socket.on('message', (text) => note(JSON.parse(String(text))))
      relay.visitors.push({ protocol: socket.protocol, since: Date.now(), send: (event) => socket.send(event) })
    })
  })

  const bus = createBus({ prefix: '/eventbus', log: () => {} })
  bus.on('connection', (connection) => {
    connection.on('data', (text) => {
      const frame = JSON.parse(text)
      if (frame.type === 'send') note(frame)
      if (frame.type !== 'register' || frame.address !== EVENT_ADDRESS) return
      const send = (event: string) =>
        connection.write(JSON.stringify({ address: EVENT_ADDRESS, body: JSON.stringify(event) }))
      relay.visitors.push({ protocol: 'event bus', since: Date.now(), send })
    })
  })
  bus.installHandlers(server)

  relay.port = await listen(server)
  return relay
}
