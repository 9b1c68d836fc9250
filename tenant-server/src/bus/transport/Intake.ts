import type { HeldMemory, Holder } from '../../http/HeldMemory.ts'
import { LIMITS, type Listener, readMessages } from './Line.ts'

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
  /** The bytes of its frames that wait to be read. */
  private waiting = 0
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
    return this.unfinished + this.waiting + this.unread()
  }

  get isOpen(): boolean {
    return !this.hasEnded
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
    const { inTurn, take } = this.listener
    let taken: Promise<void> | undefined
    const read = inTurn(() => {
      const messages = readMessages(frame)
      if (!messages) this.refuse('a frame that is broken or nests too deeply')
      for (const message of messages ?? []) taken = inTurn(() => take(message))
    })
    if (!read && !taken) return undefined
    this.waiting += frame.length
    return Promise.resolve(read)
      .then(() => taken)
      .finally(() => {
        this.waiting -= frame.length
      })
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
    this.forget()
    this.listener.end()
  }

  letGo(): boolean {
    this.refuse('holding memory for the longest')
    return true
  }

  private get isLoggedIn(): boolean {
    return this.kind !== 'stranger'
  }
}
