import { LIMITS, type Listener, readMessages } from './Line.ts'

/** Watches what one connection sends, from its first byte on, and passes its messages to the bus. */
export class Intake {
  private readonly all: Set<Intake>
  private readonly listener: Listener
  private readonly cut: (reason: string) => void
  private readonly deadline: NodeJS.Timeout
  private received = 0
  private unfinished = 0
  /** The bytes of its frames that wait to be read. */
  private waiting = 0
  private hasEnded = false

  /** `all` holds those of a server that are in the middle of a large frame. `cut` destroys the connection. */
  constructor(all: Set<Intake>, listener: Listener, cut: (reason: string) => void, loginTime: number) {
    this.all = all
    this.listener = listener
    this.cut = cut
    this.deadline = setTimeout(() => listener.isLoggedIn() || this.refuse('no login in time'), loginTime).unref()
  }

  get isOpen(): boolean {
    return !this.hasEnded
  }

  /** More bytes have come. */
  count(bytes: number): void {
    if (this.hasEnded) return
    this.received += bytes
    this.unfinished += bytes
    if (this.received > LIMITS.beforeLogin && !this.listener.isLoggedIn()) this.refuse('too much before its login')
    else if (this.unfinished > LIMITS.frame) this.refuse('a frame that is too large')
    else if (this.unfinished > LIMITS.beforeLogin) this.makeRoom()
  }

  /** A frame is whole. Its sender has to wait with the next for as long as this gives. */
  take(frame: string): Promise<void> | undefined {
    if (this.hasEnded) return undefined
    this.unfinished = 0
    this.all.delete(this)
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
    this.all.delete(this)
    this.listener.end()
  }

  private get held(): number {
    return this.unfinished + this.waiting
  }

  private makeRoom(): void {
    const holders = [...this.all.add(this)]
    if (holders.reduce((sum, { held }) => sum + held, 0) <= LIMITS.unfinished) return
    holders.reduce((a, b) => (b.held > a.held ? b : a)).refuse('a frame that stays unfinished')
  }
}
