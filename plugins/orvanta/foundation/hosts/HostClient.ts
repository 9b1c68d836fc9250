/*
 * Lets a hosted page ask its host for device work and hear the host's events. A request gets a
 * number and a pending entry, goes out as JSON, and is settled by the reply with the same number.
 * start must run before replies can arrive, and it also sets off "deviceready". Messages travel
 * through the parent window or, in store apps, through functions on the window.
 */
import {
  type HostEvent,
  type HostReply,
  type HostRequest,
  isStoreApp,
  LOCAL_ORIGIN,
  readMessage,
} from './hostMessages.ts'

/** What a hosted page's window has besides. */
interface HostedWindow {
  /** The hosting page sets it. */
  isHardwareClient?: boolean
  /** Store apps call it with each message. */
  postClientMessage?: (text: string) => void
  parent: Pick<Window, 'postMessage'>
  external?: { notify?(text: string): void }
  addEventListener(type: 'message', handle: (event: Pick<MessageEvent, 'source' | 'data'>) => void): void
}

/**
 * In milliseconds, counted from start. A handler for "deviceready" that is added later is not
 * called.
 */
const READY_DELAY = 1000

/** A page that another page hosts, and which asks it for what only the device can do. */
export class HostClient {
  private readonly page: HostedWindow
  private lastId = 0
  /**
   * Keyed by request ID; an entry lives until its reply comes, so unanswered requests stay here.
   */
  private readonly pending = new Map<number, (result: never) => void>()
  private readonly handlers = new Map<string, (() => unknown)[]>()

  constructor(page: HostedWindow) {
    this.page = page
  }

  /**
   * Read anew each time, because the host may set the mark after this page's scripts have started.
   */
  isClient(): boolean {
    return Boolean(this.page.isHardwareClient)
  }

  start(): void {
    const { page } = this
    if (isStoreApp(page)) page.postClientMessage = (text) => this.receive(text)
    else {
      page.addEventListener('message', ({ source, data }) => {
        // Messages from other windows, frames inside this page included, are ignored.
        if (source === page.parent) this.receive(data)
      })
    }
    setTimeout(() => this.handle('deviceready'), READY_DELAY)
  }

  /** Stays pending when the host can't do it. */
  request<Result>(type: string, call: string, args: readonly unknown[] = []): Promise<Result> {
    this.lastId += 1
    const request: HostRequest = { ID: this.lastId, type, call, args: [...args] }
    // The entry must exist before the text is sent, since a host may reply during the sending
    // itself. The executor runs at once, so it does.
    const answered = new Promise<Result>((resolve) => this.pending.set(request.ID, resolve))
    const text = JSON.stringify(request)
    if (isStoreApp(this.page)) this.page.external?.notify?.(text)
    else this.page.parent.postMessage(text, LOCAL_ORIGIN)
    return answered
  }

  listen(event: string, handler: () => unknown): void {
    // A new array each time: a handler added while an event is being handled first hears the next
    // one.
    this.handlers.set(event, [...(this.handlers.get(event) ?? []), handler])
  }

  private receive(text: unknown): void {
    const message = readMessage<HostEvent | HostReply>(text)
    if (!message) return
    // Events carry no ID, so they must be told apart before the lookup below.
    if ('event' in message) {
      this.handle(message.event)
      return
    }
    this.pending.get(message.ID)?.(message.result as never)
    // A second reply with the same ID then finds nothing and is dropped.
    this.pending.delete(message.ID)
  }

  private handle(event: string): void {
    for (const handler of this.handlers.get(event) ?? []) handler()
  }
}

/**
 * One instance for the whole page, so that request IDs don't clash. Creating it doesn't listen
 * yet.
 */
export const hostClient = new HostClient(globalThis as unknown as HostedWindow)
