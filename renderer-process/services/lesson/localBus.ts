import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { cloneCard } from '#lesson/model/cloneCard.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'

export const MESSAGE_TYPES = {
  CARD_CLONE: 'cardClone',
  COMPONENT_CLONE: 'componentClone',
  COMPONENT_CREATE: 'componentCreate',
} as const

interface Sending {
  msg: { getBody(): CollabEnvelope }
  lesson: Lesson
}

type Subscriber = (delivery: { msg: CollabEnvelope; lesson: Lesson }) => unknown

interface HandlerConfig {
  onDataDidReceive?(handler: Handler, body: CollabEnvelope): unknown
  onChannelDidConnect?(handler: Handler, channels: never[]): unknown
}

let subscriber: Subscriber | undefined

/** Stands in for the school's event bus: what this window's lesson manager sends comes straight back to it. */
export const BUS = {
  subscribe(receive: Subscriber): void {
    subscriber = receive
  },
  unsubscribe(): void {
    subscriber = undefined
  },
  publish: ({ msg, lesson }: Sending): unknown => subscriber?.({ msg: msg.getBody(), lesson }),
  broadcast: (sending: Sending): unknown => BUS.publish(sending),
}

export class Handler {
  declare onDataDidReceive: HandlerConfig['onDataDidReceive']
  declare onChannelDidConnect: HandlerConfig['onChannelDidConnect']

  constructor(config: HandlerConfig) {
    Object.assign(this, config)
    void this.joinChannels().then((channels) => this.onChannelDidConnect?.(this, channels))
  }

  async joinChannels(): Promise<never[]> {
    BUS.subscribe(this.handleMessageDidReceive)
    return []
  }

  /** As the school does, it answers the wish for a card's copy with the copy. */
  readonly handleMessageDidReceive: Subscriber = ({ msg, lesson }) => {
    if (msg.type === MESSAGE_TYPES.CARD_CLONE) {
      const { id, cloneId }: { id?: string; cloneId?: string } = Object(msg.data)
      const card = findCardById(lesson, id)
      if (!card) throw new Error(`The lesson has no card ${id} to copy`)
      msg.clonedCard = cloneCard(card, cloneId)
    }
    return Promise.resolve([this.onDataDidReceive?.(this, msg)])
  }

  /** A page's next lesson may have joined before its last one is let go. */
  destroy(): void {
    if (subscriber === this.handleMessageDidReceive) BUS.unsubscribe()
  }
}

export class Transmitter {
  transmit(msg: Sending['msg'], broadcast: boolean, lesson: Lesson): unknown {
    return broadcast ? BUS.broadcast({ msg, lesson }) : BUS.publish({ msg, lesson })
  }

  destroy(): void {}
}
