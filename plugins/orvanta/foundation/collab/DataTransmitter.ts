import type { Channel } from './Channel.ts'
import { ConnectionManager } from './ConnectionManager.ts'

/** A message that knows what of it goes over the wire. */
export interface Transmittable {
  getBody(): unknown
}

/** Sends on one channel, and keeps what comes before the channel is there. */
export class DataTransmitter {
  queue: Transmittable[] = []
  private joined: Channel | undefined

  get channel(): Channel | undefined {
    return this.joined
  }

  set channel(channel: Channel | undefined) {
    this.joined = channel
    if (!channel) return
    // Whoever sent these was told that they had to wait.
    for (const message of this.queue.splice(0)) this.transmit(message, true).catch(() => undefined)
  }

  /** Reaches everybody on the channel, or without `publish` one receiver. */
  async transmit(message: Transmittable, publish = true): Promise<void> {
    if (!this.joined) {
      this.queue.push(message)
      throw 'Channel is not ready yet'
    }
    try {
      await this.joined.send(message.getBody(), publish)
    } catch (error) {
      ConnectionManager.reconnect().catch(() => undefined)
      throw error
    }
  }

  destroy(): void {
    this.queue = []
    this.joined?.unsubscribe()
  }
}
