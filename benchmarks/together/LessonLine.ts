/*
 * Stands in for a lesson page's connection inside one process, where several pages run side by
 * side. Messages, requests and their answers wait in four queues, and `move` takes one step at a
 * time, chosen by the seeded random. A loss has two stages: `break` ends the server's side, and
 * `lose` later tells the page. The statics of `ConnectionManager`, `LessonPersistence` and
 * `UserContext` are replaced for the whole process and find their line through `current`, so page
 * code has to be started with `run`.
 */
import './page.ts'
import { AsyncLocalStorage } from 'node:async_hooks'
import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { type ProfiledUser, UserContext } from '#foundation/users/UserContext.ts'
import type { Random } from '#foundation/utils/shuffleArray.ts'
import type { Receiver, ReceiverConfig, Transmitter, Transport } from '#lesson/editing/link/Link.ts'
import { decodeComponentType } from '#lesson/model/decodeCard.ts'
import type { NewLesson } from '#lesson/model/Lesson.ts'
import { LessonPersistence } from '#lesson/model/LessonPersistence.ts'
import { LESSON_SERVER } from '#lesson/model/messages/LessonMessage.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import type { EditingPage } from '#tenant-server/contract/lessons.ts'
import { EVENT_BUS } from '#tenant-server/contract/paths.ts'
import type { Bus } from '#tenant-server/src/bus/Bus.ts'
import type { Listener } from '#tenant-server/src/bus/transport/Line.ts'
import type { Device } from './Device.ts'

const { EVENTS } = ConnectionManager
/**
 * Follows the work across awaits, so that a callback which comes later still finds the line of its
 * own page.
 */
const current = new AsyncLocalStorage<LessonLine>()

type Loaded = NewLesson & { taken: string[] }

interface Opening {
  device: Device
  user: ProfiledUser
  /** By which the server knows the page. All pages of this process would sign alike. */
  signature: string
  /** Another one after each restart. */
  findBus: () => Bus
}

/**
 * The connection of a page that has a lesson open. What goes to the school and what comes back stays on its way until
 * `move`, so that the same seed always brings the same order.
 */
export class LessonLine {
  readonly user: ProfiledUser
  readonly listeners = new Map<string, Set<() => unknown>>()
  readonly transport: Transport
  private readonly opening: Opening
  /**
   * Texts from the page that the server has not taken yet; `received` holds those for the other
   * direction.
   */
  private readonly sent: string[] = []
  private readonly received: string[] = []
  /**
   * Requests that have not gone out yet. Once one is answered, its result waits in `answers` until
   * a further move hands it to the page.
   */
  private readonly requests: (() => Promise<unknown>)[] = []
  private readonly answers: (() => void)[] = []
  /**
   * Undefined from the break on, while `isOpen` stays true until the page is told.
   */
  private school: Listener | undefined
  private page: ReceiverConfig | undefined
  /** As the page sees it, which hears of a loss later. */
  private isOpen = false

  constructor(opening: Opening) {
    this.opening = opening
    this.user = opening.user
    // Arrow functions keep this line as `this`; inside the two classes below, `this` would be the
    // transmitter or the handler.
    const transmit = (message: CollabMessage) => this.send(message)
    const join = (page: ReceiverConfig) => {
      this.page = page
      this.listen()
      page.onChannelDidConnect()
    }
    this.transport = {
      DataTransmitter: class implements Transmitter {
        readonly transmit = transmit
      },
      DataHandler: class implements Receiver {
        constructor(config: ReceiverConfig) {
          join(config)
        }
      },
    }
    // No page has joined yet, so this only logs in; `join` registers for the lesson later.
    this.open()
  }

  /** Has the page do something. */
  run<Result>(work: () => Result): Result {
    return this.opening.device.run(() => current.run(this, work))
  }

  get isQuiet(): boolean {
    return this.isOpen && [this.sent, this.received, this.requests, this.answers].every(({ length }) => length === 0)
  }

  /** Something gets further: a few messages, a request, the news of a loss, or the connection itself. */
  async move(random: Random): Promise<void> {
    const { isOnline, isDeaf } = this.opening.device
    // Going offline cuts the server's side first, and the next line tells the page within the same
    // move. After a break that came from elsewhere, the page hears of it only at a later move.
    if (!isOnline && this.school) this.break(random)
    if (!this.school && this.isOpen) this.run(() => this.lose())
    else if (!this.isOpen) isOnline && this.run(() => this.open())
    else {
      const { sent, received, requests, answers } = this
      // A deaf device still gets its messages to the school, but nothing new comes back:
      // `received` and `requests` stand still. With no way left, `way` is undefined and the move
      // does nothing.
      const ways = [sent, answers, ...(isDeaf ? [] : [received, requests])].filter(({ length }) => length > 0)
      const way = ways[Math.floor(random() * ways.length)]
      // One to four messages, taken from the front, so that their order holds. Requests and
      // answers go singly.
      const count = 1 + Math.floor(random() * 4)
      if (way === sent) for (const text of sent.splice(0, count)) this.school?.take(text)
      else if (way === received) for (const text of received.splice(0, count)) this.run(() => this.receive(text))
      else if (way === requests) await requests.shift()!()
      else if (way === answers) this.run(answers.shift()!)
    }
  }

  async load(id: string, seen = 0) {
    const { device, signature } = this.opening
    // Settles only through later moves: one runs `ask`, another delivers the answer.
    const { taken, ...found } = await new Promise<Loaded>((resolve) => {
      const ask = async () => {
        const loaded = await device.post<Loaded>('lesson/findById', { id, page: { signature, seen } }).catch(() => null)
        if (loaded) this.answers.push(() => resolve(loaded))
        else this.requests.push(ask)
      }
      this.requests.push(ask)
    })
    return { lesson: openLesson(await decodeComponentType(found)), taken }
  }

  /** Some of what was on its way may still arrive. */
  break(random: Random = () => 0): void {
    const { school, sent } = this
    // Between none and all of them: with 3 waiting and a random of 0.5, the first 2 arrive.
    // Without a random, none does.
    for (const text of sent.splice(0, Math.floor(random() * (sent.length + 1)))) school?.take(text)
    // Cleared before `end`, so that if `end` calls `close`, the nested `break` finds no school to
    // end again.
    this.school = undefined
    school?.end()
    this.received.length = 0
  }

  private open(): void {
    this.isOpen = true
    const write = ({ text }: { text: string }) => void this.received.push(text)
    // Writing only queues the text; the page sees it when `move` picks it.
    this.school = this.opening.findBus().welcome({ write, close: () => this.break() })
    const { collaborationToken } = this.user
    this.post('send', EVENT_BUS.login, { collaborationToken })
    // After a reconnection the new bus knows nothing of this page, so it registers again, and does
    // so before the page hears that it is back.
    if (!this.page) return
    this.listen()
    this.tell(EVENTS.RECONNECTED)
  }

  private lose(): void {
    this.isOpen = false
    // What the broken connection has not passed on is lost, and must not go out on the next one.
    this.sent.length = 0
    this.tell(EVENTS.LOST)
  }

  private tell(event: string): void {
    for (const listener of this.listeners.get(event) ?? []) listener()
  }

  private listen(): void {
    this.post('register', `lesson.${this.page!.lessonId}`)
  }

  private async send(message: CollabMessage): Promise<void> {
    // As the method is async, the page gets this as a rejected promise.
    if (!this.isOpen) throw 'NotConnected'
    this.post('send', LESSON_SERVER, { ...message.getBody(), signature: this.opening.signature })
  }

  private post(type: string, address: string, body?: object): void {
    this.sent.push(JSON.stringify({ type, address, body }))
  }

  private receive(text: string): void {
    const { address, body } = JSON.parse(text)
    if (address !== `lesson.${this.page?.lessonId}`) return
    // Page code compares with `CollabMessage.signature`, which is one value for the process. Only
    // what carries this line's own signature is turned into it, so that another page's messages
    // still look foreign.
    for (const field of ['signature', 'removedBy'])
      if (body[field] === this.opening.signature) body[field] = CollabMessage.signature
    this.page?.onDataDidReceive(undefined, body)
  }
}

const listenersOf = (event: string) => {
  const { listeners } = current.getStore()!
  // `Map.set` returns the map, hence the second `get` for the new set.
  return listeners.get(event) ?? listeners.set(event, new Set()).get(event)!
}
Object.assign(ConnectionManager, {
  addListener: (event: string, listener: () => unknown) => listenersOf(event).add(listener),
  removeListener: (event: string, listener: () => unknown) => listenersOf(event).delete(listener),
  openConnection: async () => undefined,
  drop: () => current.getStore()?.break(),
})
Object.assign(LessonPersistence, {
  joinLesson: async () => undefined,
  reloadLesson: (id: string, { seen }: EditingPage) => current.getStore()!.load(id, seen),
})
// A getter, because the user depends on whose page is running at the moment of reading.
Object.defineProperty(UserContext, 'held', { get: () => current.getStore()?.user })
