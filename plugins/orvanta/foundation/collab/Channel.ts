import { Compression } from '../compression/Compression.ts'
import { isPlainObject } from '../utils/isPlainObject.ts'
import type { BusHandler, EventBus } from './EventBus.ts'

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
    this.emit(body, publish)
    await new Promise((resolve) => setTimeout(resolve, CONFIRMATION))
    if (!this.connection.lastSent) throw 'NotConnected'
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
    const { connection } = this.connection
    if (!connection) return
    this.messageHandlers.length = 0
    connection.unregisterHandler(this.address, this.receive)
    this.onCancel(this.address)
  }

  private emit(body: unknown, publish: boolean): void {
    const { connection } = this.connection
    if (!connection) throw 'Connection Lost'
    if (publish) connection.publish(this.address, body)
    else connection.send(this.address, body)
    this.connection.lastSent = Date.now()
  }

  /** Confirms a message that asks for it, and hands it on with its data unpacked. */
  private readonly receive: BusHandler = (body, reply, frame) => {
    if (reply && body?.msgId) reply({ msgId: body.msgId, from: this.userToken })
    if (!isPlainObject(body) || !Array.isArray(body.data) || body.uncompressed) {
      this.notifyMessageHandlers(body, reply, frame)
      return
    }
    Compression.uncompress(body.data).then(
      (text) => this.notifyMessageHandlers({ ...body, data: parseOr(text, body.data) }, reply, frame),
      // Nobody could read it, and the sender can't be asked for another one.
      () => undefined,
    )
  }
}

function parseOr(text: string, fallback: unknown): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return fallback
  }
}
