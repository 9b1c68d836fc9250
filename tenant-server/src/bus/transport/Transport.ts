import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { type Connection, createServer } from 'sockjs'
import { type WebSocket, WebSocketServer } from 'ws'
import { COLLABORATION_ROOT, EVENT_BUS } from '../../../contract/paths.ts'
import { corsHeaders } from '../../http/origins.ts'
import { awaitTurn, takeInTurns } from '../../http/takeInTurns.ts'
import { Intake } from './Intake.ts'
import { type Exchange, LIMITS, type Line, type Outgoing } from './Line.ts'

const PREFIX = COLLABORATION_ROOT + EVENT_BUS.path
const HEARTBEAT = 5000
/**
 * Heartbeats that a socket may leave unanswered. A device that has left its network tells nobody, and its user would
 * seem to be at work for many minutes. Its page gives up a little earlier.
 */
const MOST_UNANSWERED = 6
const CLOSE_FRAME = 'c[1000,"Normal closure"]'

/** A page without a socket, which reads by one request after the other. */
interface Poller {
  intake: Intake
  /** Those of its requests that haven't ended. */
  responses: Set<ServerResponse>
  /** The bytes that were written while it had none open. */
  queued: number
  /** The request by which it is sending. */
  sending?: IncomingMessage
}

/**
 * Carries the bus by the SockJS protocol, over sockets or plain requests. The protocol's library would read whatever
 * comes without a limit, so it only serves the requests by which pages listen: all that pages send is read here.
 */
export class Transport {
  private readonly exchange: Exchange
  private readonly loginTime: number
  private readonly pollers = new Map<string, Poller>()
  private readonly sockets = new WebSocketServer({
    noServer: true,
    maxPayload: LIMITS.frame,
    maxFragments: LIMITS.fragments,
  })
  /** The heartbeats since a socket has last said anything. */
  private readonly unanswered = new WeakMap<WebSocket, number>()
  private readonly heartbeat = setInterval(() => this.beat(), HEARTBEAT).unref()
  private readonly library: (request: IncomingMessage, response: ServerResponse) => boolean

  constructor(exchange: Exchange, loginTime = LIMITS.loginTime, pollPause = LIMITS.pollPause) {
    this.exchange = exchange
    this.loginTime = loginTime
    const times = { heartbeat_delay: HEARTBEAT, disconnect_delay: pollPause }
    const library = createServer({ prefix: PREFIX, ...times, log: () => {} })
    // One may break before it is announced.
    library.on('connection', (connection: Connection | null) => connection && this.welcomePoller(connection))
    // Its types leave this method out.
    this.library = (library as unknown as { middleware: () => Transport['library'] }).middleware()
  }

  attach(server: Server): void {
    server.on('upgrade', (request, socket, head) => {
      // An error that nobody hears ends the server.
      socket.on('error', () => socket.destroy())
      if (readAddress(request)?.kind !== 'websocket' || !this.exchange.isAllowed(request)) socket.destroy()
      else this.sockets.handleUpgrade(request, socket, head, (opened) => this.welcomeSocket(opened, socket))
    })
  }

  /** Answers a request that is meant for the bus. False: it isn't. */
  serve(request: IncomingMessage, response: ServerResponse): boolean {
    const address = readAddress(request)
    if (!address) return false
    const poller = this.pollers.get(address.session)
    if (!this.exchange.isAllowed(request)) response.writeHead(403).end()
    else if (address.kind === 'xhr_send' && request.method === 'POST') this.receive(poller, request, response)
    else if (address.kind === 'websocket') response.writeHead(400).end()
    else {
      if (poller) watch(poller, response)
      this.library(request, response)
    }
    return true
  }

  close(): void {
    clearInterval(this.heartbeat)
    for (const socket of this.sockets.clients) socket.terminate()
    this.sockets.close()
  }

  private welcomeSocket(socket: WebSocket, wire: Duplex): void {
    const unread = new Set<Outgoing>()
    // A card waits for all slow phones of a class, and takes its room only once.
    const count = () => Array.from(unread).reduce((sum, { frame, readers }) => sum + frame.length / readers, 0)
    const intake = this.open(() => socket.terminate(), count, {
      write: (message) => {
        if (socket.bufferedAmount > LIMITS.waiting) return intake.refuse('reading too slowly')
        const { frame } = message
        unread.add(message)
        message.readers += 1
        socket.send(frame, { binary: false }, () => {
          unread.delete(message)
          message.readers -= 1
        })
        if (message.readers === 1) this.exchange.memory.grow(frame.length)
      },
      close: () => {
        intake.end()
        socket.send(CLOSE_FRAME)
        socket.close()
        // Nothing watches what it sends from here on.
        setTimeout(() => socket.terminate(), 1000).unref()
      },
    })
    // One packet may hold thousands of frames. More may come only when all of them have had their turn.
    let waiting = 0
    const pause = () => {
      waiting += 1
      socket.pause()
    }
    const resume = () => {
      waiting -= 1
      if (waiting === 0) socket.resume()
    }
    wire.prependListener('data', (piece: Buffer) => {
      this.unanswered.delete(socket)
      intake.count(piece.length)
      if (!intake.isLong) return
      pause()
      awaitTurn(resume)
    })
    socket.on('message', (frame) => {
      const wait = intake.take(frame.toString())
      if (!wait) return
      pause()
      wait.then(resume)
    })
    socket.on('error', () => intake.refuse('a frame that is broken or too large'))
    socket.on('close', () => intake.end())
    socket.send('o')
  }

  private welcomePoller(connection: Connection): void {
    const session = readAddress(connection)?.session ?? ''
    const destroy = () => {
      connection.close()
      poller.sending?.destroy()
      for (const response of poller.responses) response.destroy()
    }
    const count = () => Array.from(poller.responses).reduce((sum, one) => sum + one.writableLength, poller.queued)
    const intake = this.open(destroy, count, {
      write: ({ text }) => {
        if (Array.from(poller.responses).every(({ writableEnded }) => writableEnded)) poller.queued += text.length
        this.exchange.memory.grow(text.length)
        if (count() > LIMITS.waiting) intake.refuse('reading too slowly')
        else connection.write(text)
      },
      close: () => {
        intake.end()
        poller.sending?.destroy()
        connection.close()
      },
    })
    const poller: Poller = { intake, responses: new Set(), queued: 0 }
    this.pollers.set(session, poller)
    connection.on('close', () => {
      this.pollers.delete(session)
      poller.sending?.destroy()
      intake.end()
    })
  }

  private open(destroy: () => void, unread: () => number, line: Line): Intake {
    const cut = (reason: string) => {
      this.exchange.complain(reason)
      destroy()
    }
    const { memory, welcome } = this.exchange
    return new Intake({ memory, listener: welcome(line), unread }, cut, this.loginTime)
  }

  private receive(poller: Poller | undefined, request: IncomingMessage, response: ServerResponse): void {
    const { origin } = request.headers
    const headers = { 'Content-Type': 'text/plain', ...(origin ? corsHeaders(origin) : {}) }
    // A page waits for each answer before it sends more.
    if (!poller?.intake.isOpen || poller.sending) return void response.writeHead(404, headers).end()
    poller.sending = request
    const pieces: Buffer[] = []
    request.on('data', (piece: Buffer) => {
      pieces.push(piece)
      poller.intake.count(piece.length)
    })
    if (poller.intake.kind !== 'staff') takeInTurns(request)
    request.on('error', () => poller.intake.refuse('a frame that broke off'))
    request.on('end', async () => {
      await poller.intake.take(Buffer.concat(pieces).toString())
      poller.sending = undefined
      response.writeHead(204, headers).end()
    })
  }

  private beat(): void {
    for (const socket of this.sockets.clients) {
      const unanswered = this.unanswered.get(socket) ?? 0
      // One that has to wait with what it sends can't answer.
      if (!socket.isPaused) this.unanswered.set(socket, unanswered + 1)
      if (unanswered >= MOST_UNANSWERED) socket.terminate()
      else {
        socket.send('h')
        // The browser answers by itself, also for a tab that sleeps.
        socket.ping()
      }
    }
  }
}

function watch(poller: Poller, response: ServerResponse): void {
  // What was queued goes into this response now.
  poller.queued = 0
  poller.responses.add(response)
  response.once('close', () => poller.responses.delete(response))
}

const ADDRESS = new RegExp(
  `^${PREFIX}/(?:info|[\\w-]+/([\\w-]+)/(websocket|xhr|xhr_streaming|xhr_send|eventsource))(?:\\?|$)`,
)

/** Which connection a request belongs to, and what it wants. The protocol's ways for older browsers are left out. */
function readAddress({ url = '' }: { url?: string }): { session: string; kind: string } | undefined {
  const found = ADDRESS.exec(url)
  return found ? { session: found[1] ?? '', kind: found[2] ?? 'info' } : undefined
}
