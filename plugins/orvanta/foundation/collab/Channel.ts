import { Compression } from '../compression/Compression.ts'
import { isPlainObject } from '../utils/isPlainObject.ts'
import type { BusHandler, EventBus } from './EventBus.ts'
import { isPacked } from './isPacked.ts'

/** How long a lost connection takes to show after a message has left. */
const CONFIRMATION = 500

/** What the page's channels share; the connection manager keeps it current. */
export interface Connection {
  /** Nothing while no connection is open. */
  connection?: EventBus
  /** When the last message left, in milliseconds since 1970; nothing once the connection was lost. */
  lastSent?: number
}

/** One address on the event bus, to send to and to listen at. */
export class Channel {
  readonly messageHandlers: BusHandler[]
  readonly address: string
  readonly userToken: string
  readonly sendOnly: boolean
  private connection: Connection
  private readonly onCancel: (address: string) => unknown
  /** The latest message that waits for its data. Those behind it wait too, so that all arrive in order. */
  private unpacking: Promise<void> | undefined

  constructor(
    connection: Connection,
    address: string,
    userToken: string,
    handler: BusHandler | undefined,
    onCancel: (address: string) => unknown,
    sendOnly = false,
  ) {
    this.connection = connection
    this.address = address
    this.userToken = userToken
    this.messageHandlers = handler ? [handler] : []
    this.onCancel = onCancel
    this.sendOnly = sendOnly
    if (handler) connection.connection?.registerHandler(address, this.receive)
  }

  /** Sends to one receiver, or to all. Rejects when the connection is or gets lost. */
  async send(body: unknown, publish = false): Promise<void> {
    const { connection: bus } = this.connection
    if (!bus) throw 'Connection Lost'
    if (publish) bus.publish(this.address, body)
    else bus.send(this.address, body)
    this.connection.lastSent = Date.now()
    await new Promise((resolve) => setTimeout(resolve, CONFIRMATION))
    // After a quick return a later message has left, but over another bus.
    if (!this.connection.lastSent || this.connection.connection !== bus) throw 'NotConnected'
  }

  addMessageHandler(handler: BusHandler): void {
    if (!this.messageHandlers.includes(handler)) this.messageHandlers.push(handler)
  }

  notifyMessageHandlers(...message: Parameters<BusHandler>): void {
    for (const handler of [...this.messageHandlers]) handler(...message)
  }

  restoreConnection(connection: Connection): void {
    this.connection = connection
    if (!this.sendOnly) connection.connection?.registerHandler(this.address, this.receive)
  }

  unsubscribe(): void {
    // Also while the connection is down: a channel that was given up must not come back with it.
    this.onCancel(this.address)
    const { connection } = this.connection
    if (!connection) return
    this.messageHandlers.length = 0
    connection.unregisterHandler(this.address, this.receive)
  }

  /** Confirms a message that asks for it, and hands it on with its data unpacked. */
  private readonly receive: BusHandler = (body, reply, frame) => {
    if (reply && body?.msgId) reply({ msgId: body.msgId, from: this.userToken })
    const hasPieces = isPlainObject(body) && isPacked(body)
    if (!hasPieces && !this.unpacking) {
      this.notifyMessageHandlers(body, reply, frame)
      return
    }
    const ready = hasPieces ? unpack(body) : Promise.resolve(body)
    const turn = Promise.all([ready, this.unpacking]).then(([unpacked]) => {
      if (this.unpacking === turn) this.unpacking = undefined
      // On its own, so that a handler that fails doesn't hold up the messages behind.
      if (unpacked !== undefined) queueMicrotask(() => this.notifyMessageHandlers(unpacked, reply, frame))
    })
    this.unpacking = turn
  }
}

/** The body with its data as they were before packing; nothing when they are broken, since nobody could read it. */
async function unpack(body: Record<string, unknown>): Promise<Record<string, unknown> | undefined> {
  try {
    const text = await Compression.uncompress(body.data as string[])
    return { ...body, data: parseOr(text, body.data) }
  } catch {
    return undefined
  }
}

function parseOr(text: string, fallback: unknown): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return fallback
  }
}
