import { EVENT_BUS } from '#tenant-server/contract/paths.ts'
import { AppConfig } from '../users/AppConfig.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { Channel, type Connection } from './Channel.ts'
import { type BusHandler, EventBus } from './EventBus.ts'

const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 30_000
const EVENTS = { RECONNECTED: 'reconnected' } as const
type ConnectionEvent = (typeof EVENTS)[keyof typeof EVENTS]

/** Keeps the page's one connection to the event bus: opens it, and after a loss brings it and its channels back. */
export class PageConnection {
  readonly EVENTS = EVENTS
  private readonly connection: Connection = {}
  private readonly channels = new Set<Channel>()
  private readonly listeners = new Map<ConnectionEvent, Set<() => unknown>>()
  /** The user tokens that this connection has shown the server. */
  private readonly shown = new Set<string>()
  private opening: Promise<EventBus> | undefined
  private lost = false

  /** The open bus. Callers at the same time share one attempt. */
  async openConnection(): Promise<EventBus> {
    const { connection } = this.connection
    if (connection) return connection
    this.opening ??= this.open().finally(() => {
      this.opening = undefined
    })
    return this.opening
  }

  /** Tries at once instead of after the next pause. */
  async reconnect(): Promise<void> {
    await this.openConnection()
  }

  async subscribe(address: string, userToken: string, handler: BusHandler): Promise<Channel> {
    return this.createChannel(address, userToken, handler, false)
  }

  async createChannel(address: string, userToken: string, handler?: BusHandler, sendOnly = true): Promise<Channel> {
    this.show(await this.openConnection(), userToken)
    const forget = () => this.channels.delete(channel)
    const channel = new Channel(this.connection, address, userToken, handler, forget, sendOnly)
    this.channels.add(channel)
    return channel
  }

  addListener(event: ConnectionEvent, listener: () => unknown): void {
    const listeners = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, listeners.add(listener))
  }

  removeListener(event: ConnectionEvent, listener: () => unknown): void {
    this.listeners.get(event)?.delete(listener)
  }

  private async open(): Promise<EventBus> {
    const bus = await connect()
    bus.onclose = () => this.lose()
    this.connection.connection = bus
    this.shown.clear()
    const collaborationToken = UserStore.user?.collaborationToken
    if (collaborationToken) bus.send(EVENT_BUS.login, { collaborationToken })
    if (this.lost) this.restore(bus)
    return bus
  }

  private restore(bus: EventBus): void {
    this.lost = false
    for (const channel of this.channels) {
      this.show(bus, channel.userToken)
      channel.restoreConnection(this.connection)
    }
    // One that fails must keep neither the connection nor the others from going on.
    for (const listener of this.listeners.get(EVENTS.RECONNECTED) ?? []) queueMicrotask(() => void listener())
  }

  /** The server lets a connection take part in a class session for whoever's token it has seen. */
  private show(bus: EventBus, userToken: string): void {
    if (this.shown.has(userToken) || userToken === UserStore.userId()) return
    this.shown.add(userToken)
    bus.send(EVENT_BUS.login, { userToken })
  }

  private async lose(): Promise<void> {
    this.connection.connection = undefined
    this.connection.lastSent = undefined
    this.lost = true
    for (let pause = FIRST_PAUSE; this.lost; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
      // A whole class loses the server at the same moment and shouldn't come back at the same moment.
      await new Promise((resolve) => setTimeout(resolve, pause * (0.5 + Math.random() / 2)))
      if (this.lost) await this.openConnection().catch(() => undefined)
    }
  }
}

export const ConnectionManager = new PageConnection()

/** Signs the user in to the collaboration server, except a learner without an account, and opens its event bus. */
async function connect(): Promise<EventBus> {
  const server = TenantStore.collabServerUrl()
  if (!server) throw 'No collaboration server'
  if (UserStore.isAuthenticated()) await UserStore.initializeCollab(server)
  const { pingInterval } = TenantStore.tenantConfig ?? {}
  const transport = { transports: [...AppConfig.sockJSProtocols] }
  const bus = new EventBus(server + EVENT_BUS.path, transport, { pingInterval: pingInterval || undefined })
  return new Promise((resolve, reject) => {
    bus.onopen = () => resolve(bus)
    bus.onclose = () => reject('NotConnected')
  })
}
