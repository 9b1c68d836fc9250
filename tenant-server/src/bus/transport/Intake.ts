import type { HeldMemory, Holder } from '../../http/HeldMemory.ts'
import { LONG } from '../../http/takeInTurns.ts'
import { LIMITS, type Listener, readMessages } from './Line.ts'

/** The bytes that a wait takes beside its text. */
const WAIT = 1000

interface Held {
  text: string
  bytes: number
}

/** Watches what one connection sends, from its first byte on, and passes its messages to the bus. */
export class Intake implements Holder {
  private readonly memory: HeldMemory
  private readonly forget: () => void
  private readonly unread: () => number
  private readonly listener: Listener
  private readonly cut: (reason: string) => void
  private readonly deadline: NodeJS.Timeout
  private received = 0
  private unfinished = 0
  /** Its frames, and the messages from them, that wait for their turn. */
  private readonly waiting = new Set<Held>()
  private waitingBytes = 0
  private hasEnded = false

  /** `unread` counts the bytes that wait for the connection's reader, and `cut` destroys it. */
  constructor(
    { memory, listener, unread }: { memory: HeldMemory; listener: Listener; unread: () => number },
    cut: (reason: string) => void,
    loginTime: number,
  ) {
    this.memory = memory
    this.listener = listener
    this.unread = unread
    this.cut = cut
    this.deadline = setTimeout(() => this.isLoggedIn || this.refuse('no login in time'), loginTime).unref()
    this.forget = memory.add(this)
  }

  get kind() {
    return this.listener.kindOf()
  }

  get held(): number {
    return this.waitingBytes + (this.hasEnded ? 0 : this.unfinished + this.unread())
  }

  get isOpen(): boolean {
    return !this.hasEnded
  }

  /** It has to wait with the rest of a frame. A class waits for its teacher. */
  get isLong(): boolean {
    return this.unfinished >= LONG && this.kind !== 'staff'
  }

  /** More bytes have come. */
  count(bytes: number): void {
    if (this.hasEnded) return
    this.received += bytes
    this.unfinished += bytes
    if (this.received > LIMITS.beforeLogin && !this.isLoggedIn) this.refuse('too much before its login')
    else if (this.unfinished > LIMITS.frame) this.refuse('a frame that is too large')
    else this.memory.grow(bytes)
  }

  /** A frame is whole. Its sender has to wait with the next for as long as this gives. */
  take(frame: string): Promise<void> | undefined {
    if (this.hasEnded) return undefined
    this.unfinished = 0
    const held = this.hold(frame)
    return held && this.read(held)
  }

  refuse(reason: string): void {
    if (this.hasEnded) return
    this.end()
    this.cut(reason)
  }

  end(): void {
    if (this.hasEnded) return
    this.hasEnded = true
    clearTimeout(this.deadline)
    if (this.waiting.size === 0) this.forget()
    this.listener.end()
  }

  letGo(): boolean {
    this.refuse('holding memory for the longest')
    // Their turns still come, and would keep the texts until then.
    for (const one of this.waiting) one.text = ''
    this.waiting.clear()
    return true
  }

  private read(frame: Held): Promise<void> | undefined {
    let taken: Promise<void> | undefined
    const read = this.wait(frame, (text) => {
      const messages = readMessages(text)
      if (!messages) this.refuse('a frame that is broken or nests too deeply')
      for (const message of messages ?? []) {
        const held = this.hold(message)
        if (held) taken = this.wait(held, this.listener.take)
      }
    })
    return read || taken ? Promise.resolve(read).then(() => taken) : undefined
  }

  /** Counts a text until it is used. What has come before its page was closed counts, too. */
  private hold(text: string): Held | undefined {
    if (this.waiting.size >= (this.isLoggedIn ? LIMITS.texts : LIMITS.textsBeforeLogin)) {
      this.refuse('too many messages at once')
      return undefined
    }
    const held = { text, bytes: bytesOf(text) + WAIT }
    this.waiting.add(held)
    this.waitingBytes += held.bytes
    return held
  }

  /** Has a text used in its sender's turn. */
  private wait(held: Held, use: (text: string) => void): Promise<void> | undefined {
    return this.listener.inTurn(() => {
      this.waitingBytes -= held.bytes
      if (!this.waiting.delete(held)) return
      if (this.hasEnded && this.waiting.size === 0) this.forget()
      const { text } = held
      held.text = ''
      use(text)
    })
  }

  private get isLoggedIn(): boolean {
    return this.kind !== 'stranger'
  }
}

/** A single sign beyond ASCII may have all of them take two. */
function bytesOf(text: string): number {
  const bytes = Buffer.byteLength(text)
  return bytes === text.length ? bytes : 2 * text.length
}
