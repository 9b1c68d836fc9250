import { validateHouseId } from '#foundation/users/houseIds.ts'
import { endSession, isSessionOpen } from '../auth/sessions.ts'
import type { HeldMemory } from '../http/HeldMemory.ts'
import { judgeOrigin } from '../http/origins.ts'
import type { Log } from '../Log.ts'
import { isOutOfRoom } from '../store/isOutOfRoom.ts'
import type { Store } from '../store/Store.ts'
import { Shares } from '../work/Shares.ts'
import { asSchool, workingFor } from '../work/workingFor.ts'
import { type Body, type BusCall, type Channels, findChannel, type Participant } from './channels.ts'
import { readSender, relayedBody, wireBody } from './relayedBody.ts'
import { type Exchange, type Line, type Listener, Outgoing } from './transport/Line.ts'
import { Transport } from './transport/Transport.ts'

const REPLY_TIME = 30_000
/** A page that reloads, or that finds its way back after a short loss, hasn't gone. */
export const LEAVE_TIME = 10_000
/** Pages in the background say only once a minute that they are there. */
const SILENCE_LIMIT = 75_000
/** Pages in sight say it every few seconds. */
const DOUBTFUL_SILENCE = 15_000
/** Milliseconds that a message counts beside the school's own, for the pages that hear it. */
const WORK_OF_OTHERS = 5
const LONGEST_ADDRESS = 300
/** At which one connection listens: at each the school looks again and again who may still do so. */
const MOST_ADDRESSES = 500

export interface BusOptions {
  db: Store
  log: Log
  now: () => number
  channels: Channels
  /** Milliseconds after which somebody without a connection counts as gone. */
  leaveTime?: number
  /** Milliseconds that a connection has for its login. */
  loginTime?: number
  /** Milliseconds that a page which listens by plain requests may stay without an open one. */
  pollPause?: number
  /** Milliseconds without a request after which a sign-in proves nothing any more. */
  sessionIdle: number
  /** Pages of these other origins may connect too. */
  allowedOrigins: readonly string[]
  memory: HeldMemory
}

interface Client {
  connection: Line
  who: Participant
  /** The addresses at which it listens. */
  heard: Set<string>
  lastSign: number
  /** Whoever has been signed out says no more, also of what has arrived. */
  isCut?: boolean
  /** The second in which its sign-in was last found open. */
  openIn?: number
}

interface Frame {
  type?: unknown
  address?: unknown
  body?: Body
  replyAddress?: unknown
}

/** Carries messages between pages, each to those who may have it. The tables of channels say who that is. */
export class Bus {
  readonly transport: Transport
  private readonly options: BusOptions
  private readonly clients = new Set<Client>()
  private readonly listeners = new Map<string, Set<Client>>()
  /** Who waits for an answer, the longest first. */
  private readonly askers = new Map<string, { client: Client; since: number }>()
  private readonly leaving = new Map<string, NodeJS.Timeout>()
  private readonly shares = new Shares()
  private readonly watch = setInterval(() => this.closeSilent(), SILENCE_LIMIT / 5).unref()

  constructor(options: BusOptions) {
    this.options = options
    const exchange: Exchange = {
      welcome: (line) => this.welcome(line),
      isAllowed: ({ headers }) => judgeOrigin(headers.origin, headers.host, options.allowedOrigins) !== 'foreign',
      complain: (reason) => options.log.add({ kind: 'refused', text: `event bus: closed a connection for ${reason}` }),
      memory: options.memory,
    }
    this.transport = new Transport(exchange, options.loginTime, options.pollPause)
  }

  /** Tells everybody at an address something in the school's own name. */
  publish(address: string, body: Body): void {
    const listeners = this.listeners.get(address)
    if (listeners) this.deliver(listeners, { address, body })
  }

  /** Passes on what somebody has sent to the school. */
  relay(address: string, body: Body, who: Participant): void {
    this.publish(address, relayedBody(body, who, this.options.now()))
  }

  isHeard(address: string): boolean {
    return this.listeners.has(address)
  }

  /** Somebody of whom that is true listens there. */
  isHeardBy(address: string, isMeant: (who: Participant) => boolean): boolean {
    return Array.from(this.listeners.get(address) ?? []).some(({ who }) => isMeant(who))
  }

  /** Somebody listens there, or has only just lost the connection. */
  isAttended(address: string): boolean {
    return this.listeners.has(address) || this.leaving.has(address)
  }

  /** Lets go of those at an address who may have lost the network already. Who hasn't comes back by itself. */
  letGoOfSilent(address: string): void {
    this.closeSilent(this.listeners.get(address) ?? [], DOUBTFUL_SILENCE)
  }

  /**
   * Takes addresses away from those who no longer may listen there. At the bell, class after class ends while the whole school
   * listens: who knows how all addresses begin that it may concern has only these looked at.
   */
  review(...beginnings: readonly string[]): void {
    for (const [address, listeners] of [...this.listeners]) {
      if (beginnings.length > 0 && !beginnings.some((beginning) => address.startsWith(beginning))) continue
      for (const client of [...listeners]) if (!this.mayHear(client, address)) this.unregister(client, address)
    }
  }

  /** Closes connections: those of people who have signed out, or all, as a fault of the network would. */
  cut(isMeant: (who: Participant) => boolean = () => true): void {
    for (const client of this.clients) {
      if (!isMeant(client.who)) continue
      client.isCut = true
      client.connection.close()
    }
  }

  close(): void {
    clearInterval(this.watch)
    this.cut()
    this.transport.close()
    for (const timer of this.leaving.values()) clearTimeout(timer)
    // Nobody's leave is worth a notice any more.
    this.listeners.clear()
  }

  /** For each new line, also one that no transport has brought. */
  welcome(connection: Line): Listener {
    const who: Participant = { userTokens: new Set(), names: new Map() }
    const client: Client = { connection, who, heard: new Set(), lastSign: Date.now() }
    this.clients.add(client)
    return {
      kindOf: () => {
        if (who.names.size === 0) return 'stranger'
        if (!who.user) return 'guest'
        return who.user.type === 'STUDENT' ? 'student' : 'staff'
      },
      take: (text) => {
        if (client.isCut) return
        client.lastSign = Date.now()
        workingFor.run({ name: personOf(who), isStaff: who.user?.type === 'STAFF' }, () =>
          this.attempt(() => this.take(client, text)),
        )
      },
      inTurn: (work) => {
        const sender = personOf(who) ?? client
        const carryOut = () => {
          work()
          // The page goes on at once after its login, and what it said before must not come after that.
          const person = personOf(who)
          if (sender !== client || !person) return
          if (who.user?.type === 'STAFF') this.shares.release(client)
          else this.shares.handOver(client, person)
        }
        // A class waits for its teacher.
        if (who.user?.type === 'STAFF') return void carryOut()
        return this.shares.take(sender, carryOut)
      },
      end: () => {
        this.clients.delete(client)
        for (const address of client.heard) this.unregister(client, address)
        for (const [address, asker] of this.askers) if (asker.client === client) this.askers.delete(address)
      },
    }
  }

  /** One message that fails must not end the server, also by what its channel's row does later. */
  private async attempt(work: () => unknown): Promise<void> {
    try {
      await work()
    } catch (error) {
      const text = isOutOfRoom(error) ? String(error) : `event bus: ${error instanceof Error ? error.stack : error}`
      this.options.log.add({ kind: 'fault', text })
    }
  }

  private take(client: Client, text: string): unknown {
    const frame = parse(text)
    if (frame?.type === 'ping' && typeof frame.replyAddress === 'string')
      this.deliver([client], { address: frame.replyAddress, body: {} })
    if (typeof frame?.address !== 'string' || frame.address.length > LONGEST_ADDRESS) return undefined
    const { type, address, body } = frame
    const person = personOf(client.who)
    // Nobody hears of a page before its login, and all pages begin with one.
    if (person) this.shares.charge(person, WORK_OF_OTHERS)
    if (type === 'unregister') return this.unregister(client, address, true)
    if (this.hasEnded(client)) return undefined
    if (type === 'register') return this.register(client, address)
    if (type === 'send' && this.askers.has(address)) return this.answer(client, address, frame)
    if (type !== 'send' && type !== 'publish') return undefined
    return this.pass(client, address, body, type, frame.replyAddress)
  }

  /** A page whose user has been idle for too long is let go with what it wants, asks them to sign in and says it again. */
  private hasEnded(client: Client): boolean {
    const { db, now, sessionIdle } = this.options
    const { sessionId } = client.who
    // A page may say hundreds of things in a second.
    const second = Math.floor(now() / 1000)
    if (!sessionId || client.openIn === second) return false
    client.openIn = second
    if (isSessionOpen(db, sessionId, now() - sessionIdle)) return false
    endSession({ db, bus: this }, sessionId)
    return true
  }

  private register(client: Client, address: string): void {
    // What somebody had asked for may have its turn only after they have gone.
    if (client.heard.has(address) || !this.clients.has(client)) return
    if (client.heard.size >= MOST_ADDRESSES || !this.mayHear(client, address)) {
      this.refuse('register', address)
      return
    }
    client.heard.add(address)
    const listeners = this.listeners.get(address) ?? new Set()
    this.listeners.set(address, listeners.add(client))
    this.callFor(client, address, 'arrive')
    if (listeners.size > 1) return
    const leaving = this.leaving.get(address)
    clearTimeout(leaving)
    this.leaving.delete(address)
    if (!leaving) this.callFor(client, address, 'come')
  }

  /** Only who has lost the connection may be on the way back; a page that leaves says so. */
  private unregister(client: Client, address: string, isLeaving = false): void {
    const listeners = this.listeners.get(address)
    if (!client.heard.delete(address) || !listeners) return
    listeners.delete(client)
    this.noteGone(client, address, 'depart')
    if (listeners.size > 0) return
    this.listeners.delete(address)
    if (!findChannel(this.options.channels, address)?.row.go) return
    const leave = () => {
      this.leaving.delete(address)
      this.noteGone(client, address, 'go')
    }
    if (isLeaving) leave()
    else this.leaving.set(address, setTimeout(leave, this.options.leaveTime ?? LEAVE_TIME).unref())
  }

  private pass(client: Client, address: string, body: Body, type: 'send' | 'publish', replyAddress: unknown): unknown {
    const channel = findChannel(this.options.channels, address)
    const call = this.callOf(client, channel?.params)
    const sender = readSender(body)
    const honest = sender === undefined || client.who.names.has(sender) || channel?.row.speakForOthers?.(call)
    if (!honest || !channel?.row.send?.(call, body)) return this.refuse(type, address)
    const { receive, overhear } = channel.row
    if (receive) return receive(call, body)
    const listeners = this.listeners.get(address)
    if (listeners) {
      const receivers = type === 'publish' ? listeners : [nextInTurn(listeners)]
      const relayed = relayedBody(body, client.who, call.now)
      this.deliver(receivers, { address, body: relayed, replyAddress: this.expectAnswer(client, replyAddress) })
    }
    return overhear?.(call, body)
  }

  /** The first answer goes to whoever asked; nobody gets a second one. */
  private answer(client: Client, address: string, { body, replyAddress }: Frame): void {
    const asker = this.askers.get(address)
    this.askers.delete(address)
    if (!asker || Date.now() - asker.since > REPLY_TIME) return
    const expected = this.expectAnswer(client, replyAddress)
    this.deliver([asker.client], { address, body: wireBody(body), replyAddress: expected })
  }

  private expectAnswer(client: Client, replyAddress: unknown): string | undefined {
    const now = Date.now()
    for (const [address, { since }] of this.askers) {
      if (now - since <= REPLY_TIME) break
      this.askers.delete(address)
    }
    // Another address than a fresh id could catch what is meant for somebody else.
    if (!validateHouseId(replyAddress, false) || this.askers.has(replyAddress)) return undefined
    this.askers.set(replyAddress, { client, since: now })
    return replyAddress
  }

  private deliver(receivers: Iterable<Client>, frame: { address: string; body: Body; replyAddress?: string }): void {
    const message = new Outgoing(JSON.stringify(frame))
    for (const { connection } of receivers) connection.write(message)
  }

  private mayHear(client: Client, address: string): boolean {
    const channel = findChannel(this.options.channels, address)
    return channel?.row.hear?.(this.callOf(client, channel.params)) ?? false
  }

  private callFor(client: Client, address: string, event: 'arrive' | 'depart' | 'come' | 'go'): void {
    const channel = findChannel(this.options.channels, address)
    channel?.row[event]?.(this.callOf(client, channel.params))
  }

  /** Somebody else's request may have ended the connection. */
  private noteGone(client: Client, address: string, event: 'depart' | 'go'): void {
    void this.attempt(() => asSchool(() => this.callFor(client, address, event)))
  }

  private callOf(client: Client, params: BusCall['params'] = {}): BusCall {
    const { db, now, sessionIdle } = this.options
    return {
      ...{ db, now: now(), sessionIdle, bus: this, who: client.who, heard: [...client.heard], params },
      answer: (address, body) => this.deliver([client], { address, body }),
      isCut: () => client.isCut === true,
    }
  }

  /** Whoever was turned down isn't told. Addresses hold tokens, so the log names only the kind of channel. */
  private refuse(what: string, address: string): void {
    const kind = findChannel(this.options.channels, address)?.name ?? 'an unknown address'
    this.options.log.add({ kind: 'refused', text: `event bus: ${what} at ${kind}` })
  }

  private closeSilent(clients: Iterable<Client> = this.clients, limit = SILENCE_LIMIT): void {
    const now = Date.now()
    for (const { connection, lastSign } of clients) if (now - lastSign > limit) connection.close()
  }
}

/** The same over all connections. */
function personOf({ user, device, userTokens }: Participant): string | undefined {
  const [userToken] = userTokens
  return user?.id ?? device ?? userToken
}

function parse(text: string): Frame | undefined {
  try {
    return JSON.parse(text) ?? undefined
  } catch {
    return undefined
  }
}

/** Those who listen at one address take turns with what is sent to one of them. */
function nextInTurn(listeners: Set<Client>): Client {
  const [next] = listeners as Set<Client> & [Client]
  listeners.delete(next)
  listeners.add(next)
  return next
}
