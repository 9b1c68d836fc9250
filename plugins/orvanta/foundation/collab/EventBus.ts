import type { Options } from 'sockjs-client'
import { generateHouseId } from '../users/houseIds.ts'

const PING_INTERVAL = 3000

/**
 * By itself the library waits half a second for a web socket, too little for a busy page. The long requests that then stand
 * in for it soon take up all six connections that a browser opens to a school.
 */
const CONNECT_TIME = 5000

/** Answers the message that a handler has got. */
// biome-ignore lint/suspicious/noExplicitAny: bodies are whatever the sender and the receiver agree on
export type Reply = (body: unknown, replyHandler?: BusHandler<any>) => void

/** Takes a message's body, the way to answer when the sender waits for one, and the frame as it came. */
// biome-ignore lint/suspicious/noExplicitAny: as above
export type BusHandler<Body = any> = (body: Body, reply: Reply | undefined, frame: string) => void

/** A frame as it goes over the wire, as one JSON text. */
interface EventBusFrame {
  type?: 'ping' | 'send' | 'publish' | 'register' | 'unregister'
  address?: string
  body?: unknown
  replyAddress?: string
  headers?: Record<string, unknown>
}

/** Why a bus has closed, as the transport tells it. */
export type BusClosing = Pick<CloseEvent, 'code' | 'reason'>

export interface BusOptions {
  /** Milliseconds between two signs of life. */
  pingInterval?: number
  /** Milliseconds after which a server that gives no sign of life counts as lost. Without them nothing is expected of it. */
  longestSilence?: number
}

/** One connection to the back-end's event bus. Once closed it stays closed: reconnecting takes a new one. */
export class EventBus {
  static readonly CONNECTING = 0
  static readonly OPEN = 1
  static readonly CLOSING = 2
  static readonly CLOSED = 3

  /** Gets the name of the transport that was chosen. */
  onopen: (transport: string) => void = () => {}
  onclose: (event: BusClosing) => void = () => {}
  /** Stands before the bus is open. */
  declare private socket: WebSocket & { transport?: string }
  private readonly handlers = new Map<string, BusHandler[]>()
  private readonly replyHandlers = new Map<string, BusHandler>()
  private readonly unconfirmed = new Set<(reason: string) => void>()
  private pings: ReturnType<typeof setInterval> | undefined
  /** Milliseconds by the pings and not by the clock, as a page that has slept could hear nothing. */
  private silence = 0
  private readonly longestSilence: number | undefined
  private state = EventBus.CONNECTING as number

  constructor(url: string, transport: Options & { rtt?: number } = {}, options: BusOptions = {}) {
    transport.rtt = 1000
    this.longestSilence = options.longestSilence
    this.connect(url, transport, options.pingInterval ?? PING_INTERVAL)
  }

  /** Reaches one receiver. */
  send(address: string, body: unknown, replyHandler?: BusHandler, headers?: Record<string, unknown>): void {
    this.emit('send', address, body, replyHandler, headers)
  }

  /** Reaches everybody who listens at the address, this page included. */
  publish(address: string, body: unknown, replyHandler?: BusHandler, headers?: Record<string, unknown>): void {
    this.emit('publish', address, body, replyHandler, headers)
  }

  registerHandler(address: string, handler: BusHandler): void {
    check('address', 'string', address)
    check('handler', 'function', handler)
    this.checkOpen()
    const handlers = this.handlers.get(address)
    if (handlers) {
      handlers.push(handler)
      return
    }
    this.handlers.set(address, [handler])
    this.write({ type: 'register', address })
  }

  unregisterHandler(address: string, handler: BusHandler): void {
    check('address', 'string', address)
    check('handler', 'function', handler)
    this.checkOpen()
    const handlers = this.handlers.get(address) ?? []
    const index = handlers.indexOf(handler)
    if (index < 0) return
    handlers.splice(index, 1)
    if (handlers.length) return
    this.handlers.delete(address)
    this.write({ type: 'unregister', address })
  }

  /** Resolves when the server has taken all that was sent before. Rejects if the connection closes first. */
  confirm(): Promise<void> {
    this.checkOpen()
    const replyAddress = generateHouseId(false)
    return new Promise((resolve, reject) => {
      this.unconfirmed.add(reject)
      this.replyHandlers.set(replyAddress, () => {
        this.unconfirmed.delete(reject)
        resolve()
      })
      this.write({ type: 'ping', replyAddress })
    })
  }

  close(): void {
    this.checkOpen()
    clearInterval(this.pings)
    this.state = EventBus.CLOSING
    this.socket.close()
  }

  readyState(): number {
    return this.state
  }

  private async connect(url: string, transport: Options, pingInterval: number): Promise<void> {
    try {
      // Pages that work alone needn't load the transports.
      const { SockJS } = await import('./sockets.ts')
      this.socket = new SockJS(url, undefined, { timeout: CONNECT_TIME, ...transport })
    } catch (error) {
      this.end({ code: 1006, reason: String(error) })
      return
    }
    this.socket.onopen = () => this.open(pingInterval)
    this.socket.onmessage = ({ data }) => this.receive(data)
    this.socket.addEventListener('heartbeat', () => this.noteLife())
    this.socket.onclose = (event) => this.end(event)
  }

  private end(event: BusClosing): void {
    clearInterval(this.pings)
    this.state = EventBus.CLOSED
    for (const reject of this.unconfirmed) reject('NotConnected')
    this.onclose(event)
  }

  private open(pingInterval: number): void {
    this.write({ type: 'ping' })
    this.pings = setInterval(() => this.ping(pingInterval), pingInterval)
    this.state = EventBus.OPEN
    this.onopen(this.socket.transport ?? '')
  }

  private ping(interval: number): void {
    this.silence += interval
    if (this.longestSilence && this.silence > this.longestSilence) this.close()
    else this.write({ type: 'ping' })
  }

  private noteLife(): void {
    this.silence = 0
  }

  private emit(
    type: 'send' | 'publish',
    address: string,
    body: unknown,
    replyHandler: BusHandler | undefined,
    headers: Record<string, unknown> | undefined,
  ): void {
    check('address', 'string', address)
    if (replyHandler !== undefined && replyHandler !== null) check('replyHandler', 'function', replyHandler)
    this.checkOpen()
    const frame: EventBusFrame = { type, address, body, headers }
    if (replyHandler) {
      frame.replyAddress = generateHouseId(false)
      this.replyHandlers.set(frame.replyAddress, replyHandler)
    }
    this.write(frame)
  }

  private receive(text: string): void {
    this.noteLife()
    const frame = readFrame(text)
    if (!frame) return
    const { address = '', body, replyAddress } = frame
    const reply: Reply | undefined = replyAddress
      ? (answer, replyHandler) => this.send(replyAddress, answer, replyHandler)
      : undefined
    const handlers = this.handlers.get(address)
    if (handlers) {
      for (const handler of [...handlers]) handler(body, reply, text)
      return
    }
    const replyHandler = this.replyHandlers.get(address)
    this.replyHandlers.delete(address)
    replyHandler?.(body, reply, text)
  }

  private write(frame: EventBusFrame): void {
    this.socket.send(JSON.stringify(frame))
  }

  private checkOpen(): void {
    if (this.state !== EventBus.OPEN) throw new Error('INVALID_STATE_ERR')
  }
}

/** The frame with its body unpacked; nothing when either is no JSON. */
function readFrame(text: string): EventBusFrame | undefined {
  try {
    const frame: EventBusFrame | null = JSON.parse(text)
    if (!frame) return undefined
    const { body } = frame
    return typeof body === 'string' && body !== 'rejected' ? { ...frame, body: JSON.parse(body) } : frame
  } catch {
    return undefined
  }
}

function check(name: string, type: 'string' | 'function', value: unknown): void {
  if (!value && value !== 0) throw new Error(`Parameter ${name} must be specified`)
  if (typeof value !== type) throw new Error(`Parameter ${name} must be of type ${type}`)
}
