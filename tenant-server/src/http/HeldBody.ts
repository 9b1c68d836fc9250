import type { IncomingMessage } from 'node:http'
import type { HeldMemory, Holder } from './HeldMemory.ts'
import { refusal } from './refusal.ts'
import type { Sender } from './Sender.ts'

/** What a request has brought so far, from its first byte until it is answered. */
export class HeldBody implements Holder {
  readonly kind: Sender['kind']
  held = 0
  /** Its text, once all of it has come. */
  text = ''
  private state: 'waits' | 'is at work' | 'is gone' = 'waits'
  private readonly request: IncomingMessage
  private readonly memory: HeldMemory

  constructor(request: IncomingMessage, { kind }: Pick<Sender, 'kind'>, memory: HeldMemory) {
    this.request = request
    this.kind = kind
    this.memory = memory
  }

  grow(bytes: number): void {
    this.held += bytes
    this.memory.grow(bytes)
  }

  /** Its turn has come. */
  begin(): void {
    if (this.state === 'is gone') throw refusal(400, 'error.invalid.request')
    this.state = 'is at work'
  }

  letGo(): boolean {
    if (this.state === 'is at work') return false
    this.state = 'is gone'
    this.text = ''
    this.request.socket.destroy()
    return true
  }
}
