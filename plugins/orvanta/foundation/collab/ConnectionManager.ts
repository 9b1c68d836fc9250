import { observable, runInAction } from 'mobx'
import { EVENT_BUS } from '#tenant-server/contract/paths.ts'
import { oneRun } from '../events/oneRun.ts'
import { lang } from '../locale/lang.ts'
import { showNotice } from '../notices/showNotice.ts'
import { PageUser } from '../rest/PageUser.ts'
import { AppConfig } from '../users/AppConfig.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { Channel, type Connection } from './Channel.ts'
import { type BusHandler, EventBus } from './EventBus.ts'

const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 10_000
/** How long a page that has just been opened tries before it says that there is no connection. */
const OPENING_PATIENCE = 4000
/** How long a socket that may have slept has to answer. */
const WAKE_PATIENCE = 4000
/**
 * How long the school may be silent, which gives a sign of life every five seconds. A network that was left or has failed
 * tells nobody, and the socket would look open for many minutes; but a large card may still be on its way over a slow one.
 */
const PATIENCE = 20_000
const EVENTS = { LOST: 'lost', RECONNECTED: 'reconnected' } as const
type ConnectionEvent = (typeof EVENTS)[keyof typeof EVENTS]

/** Keeps the page's one connection to the event bus: opens it, and after a loss brings it and its channels back. */
export class PageConnection {
  readonly EVENTS = EVENTS
  /** Proves the device of a learner who has joined a class session on this page. */
  learnerToken: string | undefined
  private readonly connection: Connection = {}
  private readonly channels = new Set<Channel>()
  private readonly listeners = new Map<ConnectionEvent, Set<() => unknown>>()
  /** The user tokens that this connection has shown the server. */
  private readonly shown = new Set<string>()
  private readonly openOnce = oneRun(() => this.open())
  private readonly lost = observable.box(false)

  constructor() {
    // Modules that use the connection are also loaded where there is no page.
    if (typeof document === 'undefined') return
    addEventListener('online', this.wake)
    addEventListener('offline', this.wake)
    document.addEventListener('visibilitychange', () => document.hidden || this.wake())
  }

  /** The connection was open and isn't back yet. Screens that read this are drawn anew when it changes. */
  get isLost(): boolean {
    return this.lost.get()
  }

  /** The bus while it is open, for what must not wait for the next one. */
  get bus(): EventBus | undefined {
    const { connection } = this.connection
    return connection?.readyState() === EventBus.OPEN ? connection : undefined
  }

  /** The open bus. Callers at the same time share one attempt. */
  async openConnection(): Promise<EventBus> {
    const { connection } = this.connection
    if (connection) return connection
    return this.openOnce()
  }

  /** The page is asking its user to sign in again, or they have closed the question: nothing that it sends is taken. */
  get isSignedOut(): boolean {
    return signedOut.get()
  }

  /** Asks once more, and then goes on without the next pause. */
  async signInAgain(): Promise<void> {
    endSignInOffer()
    await this.reconnect().catch(() => undefined)
  }

  /** Tries at once instead of after the next pause. */
  async reconnect(): Promise<void> {
    await this.openConnection()
  }

  /** Resolves when the server has taken all that this page has sent. A socket that doesn't answer is replaced. */
  async confirm(patience = PATIENCE): Promise<void> {
    const { connection: bus } = this.connection
    if (bus?.readyState() !== EventBus.OPEN) throw 'NotConnected'
    let timer: ReturnType<typeof setTimeout> | undefined
    const silence = new Promise<'silent'>((resolve) => {
      timer = setTimeout(resolve, patience, 'silent')
    })
    const outcome = await Promise.race([bus.confirm(), silence]).finally(() => clearTimeout(timer))
    if (outcome !== 'silent') return
    if (bus === this.bus) this.drop()
    throw 'NotConnected'
  }

  /** Gives up a connection that seems to lead nowhere. The usual retries bring a new one. */
  drop(): void {
    this.bus?.close()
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

  /** After sleep or a change of network, a socket may look open and lead nowhere. Failures end in the usual retries. */
  private readonly wake = (): void => {
    if (this.isLost) this.reconnect().catch(() => undefined)
    else if (this.connection.connection) this.confirm(WAKE_PATIENCE).catch(() => undefined)
  }

  private async open(): Promise<EventBus> {
    const bus = await this.connect()
    bus.onclose = () => this.lose()
    this.connection.connection = bus
    this.shown.clear()
    const collaborationToken = UserStore.actor()?.collaborationToken
    if (collaborationToken) bus.send(EVENT_BUS.login, { collaborationToken })
    if (this.isLost) this.restore(bus)
    return bus
  }

  /** A bad network loses a single request now and then, and a class would stay without its session. */
  private async connect(): Promise<EventBus> {
    for (const start = performance.now(); ; ) {
      try {
        return await connect()
      } catch (reason) {
        const isRefused = typeof reason === 'string' && reason !== 'NotConnected'
        if (isRefused || this.isLost || performance.now() - start > OPENING_PATIENCE) throw reason
      }
      await new Promise((resolve) => setTimeout(resolve, FIRST_PAUSE))
    }
  }

  private restore(bus: EventBus): void {
    runInAction(() => this.lost.set(false))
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
    bus.send(EVENT_BUS.login, { userToken, collaborationToken: this.learnerToken })
  }

  private async lose(): Promise<void> {
    this.connection.connection = undefined
    this.connection.lastSent = undefined
    runInAction(() => this.lost.set(true))
    for (const listener of this.listeners.get(EVENTS.LOST) ?? []) listener()
    for (let pause = FIRST_PAUSE; this.isLost; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
      // A whole class loses the server at the same moment and shouldn't come back at the same moment.
      await new Promise((resolve) => setTimeout(resolve, pause * (0.5 + Math.random() / 2)))
      if (!this.isUsed) runInAction(() => this.lost.set(false))
      else if (this.isLost) await this.openConnection().catch(() => undefined)
    }
  }

  /** A guest whose class has ended has nothing to show the server, which soon closes such a connection. */
  private get isUsed(): boolean {
    return this.channels.size > 0 || UserStore.actor() !== null
  }
}

export const ConnectionManager = new PageConnection()

const signedOut = observable.box(false)

/**
 * Stands on the page from when the user has closed the sign-in: the connection tries again and again, but asks only once.
 * Its hide function may have been used.
 */
let signInOffer: (() => void) | undefined

function offerSignIn(): void {
  const action = { text: lang.security.login.submitBtn, onClick: () => void ConnectionManager.signInAgain() }
  signInOffer ??= showNotice({ type: 'warning', text: lang.core.errors.invalidSession, isLasting: true, action })
}

function endSignInOffer(): void {
  signInOffer?.()
  signInOffer = undefined
  runInAction(() => signedOut.set(false))
}

/** Signs the page's user in to the collaboration server, except a learner without an account, and opens its event bus. */
async function connect(): Promise<EventBus> {
  const server = TenantStore.collabServerUrl()
  if (!server) throw 'No collaboration server'
  if (UserStore.actor()) await signIn(server)
  const { pingInterval } = TenantStore.tenantConfig ?? {}
  const transport = { transports: [...AppConfig.sockJSProtocols] }
  const times = { pingInterval: pingInterval || undefined, longestSilence: PATIENCE }
  const bus = new EventBus(server + EVENT_BUS.path, transport, times)
  return new Promise((resolve, reject) => {
    bus.onopen = () => resolve(bus)
    bus.onclose = () => reject('NotConnected')
  })
}

/** The user may have signed in anew since the page was opened, in another tab or over the page, or still has to. */
async function signIn(server: string): Promise<void> {
  const { returns } = PageUser
  try {
    await UserStore.initializeCollab(server)
  } catch (reason) {
    if (typeof reason !== 'string' || reason === 'GATEWAY_TIMEOUT') throw reason
    if (!(await UserStore.renew())) {
      runInAction(() => signedOut.set(true))
      if (signInOffer || !(await PageUser.signInAgain(returns))) {
        offerSignIn()
        throw reason
      }
    }
    await UserStore.initializeCollab(server)
  }
  endSignInOffer()
}
