import type { ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import { getHeapStatistics } from 'node:v8'
import { heapInUse } from '../work/heapInUse.ts'
import type { Sender } from './Sender.ts'

/** Bytes that are held for others. A class that hands in its longest drawings at once fits in well. */
const ROOM = getHeapStatistics().heap_size_limit / 2
/** The part of all memory after which the longest holder goes at each look: an unread answer may keep a whole lesson there. */
const SHORT = 0.8
/** Bytes of a connection that aren't worth its end. */
const LITTLE = 4096
/** Milliseconds between two looks at what is held, and the part of the room after which one comes sooner. */
const PAUSE = 250
const SOON = 1 / 16
/** Milliseconds by which what is held for somebody counts as younger than it is. */
const ADVANTAGE = { stranger: 0, guest: 0, student: 60_000, staff: 600_000 }

/** Those whose bytes are kept anyway, and sent to everybody. */
export const sharedAnswers = new WeakSet<ServerResponse>()

/** What holds memory for as long as somebody else likes: a body that comes in, or an answer that waits for its reader. */
export interface Holder {
  readonly kind: Sender['kind']
  /** Its bytes at this moment. */
  readonly held: number
  /** Ends its connection; the page asks again by itself. False: it is at work, and free once that is done. */
  letGo: () => boolean
}

/**
 * The server's account of all that it holds for others. Many senders who each keep within their limits would still fill the
 * memory. Once its room is full, what has been held for the longest goes, so that stuck requests never keep out a new one.
 */
export class HeldMemory {
  private readonly room: number
  /** Since when each has held anything. */
  private readonly holders = new Map<Holder, number>()
  private readonly readers = new WeakMap<Socket, Reader>()
  private readonly timer = setInterval(() => this.makeRoom(), PAUSE).unref()
  private grown = 0

  constructor(room = ROOM) {
    this.room = room
  }

  /** Gives what takes it out of the account again. */
  add(holder: Holder): () => void {
    this.holders.set(holder, performance.now())
    return () => this.holders.delete(holder)
  }

  /** So many bytes have come in, or are to leave. */
  grow(bytes: number): void {
    this.grown += bytes
    if (this.grown <= this.room * SOON) return
    this.grown = 0
    // Whoever tells of it may be in the middle of their work.
    setImmediate(() => this.makeRoom())
  }

  /** Counts what of an answer waits for its reader. */
  watch(response: ServerResponse, kind: Sender['kind']): void {
    const { socket } = response.req
    if (socket.destroyed) return
    let reader = this.readers.get(socket)
    if (!reader) {
      reader = new Reader(socket)
      this.readers.set(socket, reader)
      socket.once('close', this.add(reader))
    }
    reader.kind = kind
    reader.await(response)
  }

  close(): void {
    clearInterval(this.timer)
  }

  private makeRoom(): void {
    const now = performance.now()
    const found: { holder: Holder; held: number; age: number }[] = []
    let sum = 0
    for (const [holder, since] of this.holders) {
      const { held, kind } = holder
      if (held < LITTLE) this.holders.set(holder, now)
      else found.push({ holder, held, age: now - since - ADVANTAGE[kind] })
      sum += held
    }
    let isShort = heapInUse() > SHORT
    if (sum <= this.room && !isShort) return
    for (const { holder, held } of found.sort((a, b) => b.age - a.age)) {
      if (sum <= this.room && !isShort) return
      if (!holder.letGo()) continue
      this.holders.delete(holder)
      sum -= held
      isShort = false
    }
  }
}

/** The answers that one connection hasn't taken yet. */
class Reader implements Holder {
  kind: Sender['kind'] = 'stranger'
  private readonly socket: Socket
  private readonly waiting = new Set<ServerResponse>()

  constructor(socket: Socket) {
    this.socket = socket
  }

  get held(): number {
    let sum = 0
    for (const response of this.waiting) if (!sharedAnswers.has(response)) sum += response.writableLength
    return sum
  }

  await(response: ServerResponse): void {
    if (this.waiting.has(response)) return
    this.waiting.add(response)
    response.once('close', () => this.waiting.delete(response))
  }

  letGo(): boolean {
    this.socket.destroy()
    return true
  }
}
