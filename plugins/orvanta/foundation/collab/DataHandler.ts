import { ErrorLog } from '../utils/ErrorLog.ts'
import type { Channel } from './Channel.ts'

export interface DataHandlerConfig<Entity, Message> {
  /** What the messages are about. */
  entity?: Entity
  onDataDidReceive?: (handler: DataHandler<Entity, Message>, message: Message) => unknown
  /** Gets the join's result as it came: one channel or a list. */
  onChannelDidConnect?: (handler: DataHandler<Entity, Message>, joined: Channel | Channel[]) => unknown
}

/** Joins the channels on which a feature hears of its subject. Subclasses say which. */
export class DataHandler<
  Entity = unknown,
  Message = unknown,
  Config extends DataHandlerConfig<Entity, Message> = DataHandlerConfig<Entity, Message>,
> {
  readonly config: Config
  readonly entity: Entity | undefined
  readonly onDataDidReceive: NonNullable<Config['onDataDidReceive']>
  /** Nothing before the join has finished, and after `destroy`. */
  channels: Channel[] | undefined
  /** For subclasses. */
  history: unknown[] = []
  private isDestroyed = false

  constructor(config: Config) {
    this.config = config
    this.entity = config.entity
    this.onDataDidReceive = config.onDataDidReceive ?? (() => undefined)
    // Subclasses have their own fields only once this constructor is done.
    queueMicrotask(() => this.join())
  }

  joinChannels(): Promise<Channel | Channel[]> {
    return Promise.reject('Implement me')
  }

  onJoined(): void {}

  handleMessageDidReceive(message: Message): void {
    this.onDataDidReceive(this, message)
  }

  destroy(): void {
    this.isDestroyed = true
    for (const channel of this.channels ?? []) channel.unsubscribe()
    this.history = []
    this.channels = undefined
  }

  private async join(): Promise<void> {
    try {
      const joined = await this.joinChannels()
      this.channels = Array.isArray(joined) ? joined : [joined]
      this.history = []
      if (this.isDestroyed) {
        this.destroy()
        return
      }
      this.config.onChannelDidConnect?.(this, joined)
    } catch (error) {
      ErrorLog.error('DataHandler -> join', error)
    }
  }
}
