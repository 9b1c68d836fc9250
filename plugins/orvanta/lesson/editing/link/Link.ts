import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import type { Lesson } from '../../model/Lesson.ts'
import type { LessonMessage, PresenceMessage } from '../../model/messages/LessonMessage.ts'
import type { CollabState } from '../CollabStateHelper.ts'

/** Where a controller's changes go, and where those of others come from. */
export interface Link {
  /** With all of this page's changes, confirmed or not. */
  lesson: Lesson
  /** Own changes that aren't confirmed yet. */
  readonly pending: number
  /** Whoever keeps the lesson hears of a change at once. */
  readonly isOpen: boolean
  readonly transmitter: Transmitter
  readonly receiver: Receiver | undefined
  /** Where the page plays with the lesson: of what others only play with, it takes what is on the same board. */
  board: string | undefined
  join(): Promise<void>
  /** Reads the lesson again, if a server keeps it. */
  reload(): Promise<void>
  /** Changes the lesson at once. */
  send(message: LessonMessage, outcome?: Outcome): void
  /** Resolves with the key of a refusal, or with nothing. */
  announce(message: PresenceMessage): Promise<string | undefined>
  close(): void
}

export interface Outcome {
  onConfirm?(echo: CollabEnvelope): void
  onRefuse?(key: string): void
}

/** What a link tells its controller. */
export interface LinkListener {
  /** Any message, before it has an effect. */
  onMessage(message: CollabMessage): void
  /** The link's lesson has become another: by a co-editor's message, by the server's answer, or as it was loaded again. */
  onLessonChange(cause?: CollabMessage, isReloaded?: boolean): void
  onPresence(message: CollabMessage): void
  /** The server has told who is there: at the start, and after each loss of the connection. */
  onWelcome(state: CollabState): void
  onPendingChange(by: number): void
  /** The rich texts that are on the page only, as there is no room for them; the key says why. */
  onTextsRefused(texts: readonly string[], key?: string): void
  /** This page may edit no more; the key says why. What it has sent last isn't stored. */
  onShutOut(key: string, unsaved: LessonMessage[]): void
}

export interface Transmitter {
  transmit(message: CollabMessage, broadcast: boolean, lesson: Lesson): unknown
  destroy?(): void
}

export interface Receiver {
  destroy?(): void
}

export interface ReceiverConfig {
  isLocalApp: boolean
  lessonId: string
  onDataDidReceive(handler: unknown, message: CollabMessage | CollabEnvelope): unknown
  onChannelDidConnect(): unknown
}

export interface Transport {
  DataTransmitter: new () => Transmitter
  DataHandler: new (config: ReceiverConfig) => Receiver
}

/** Receivers hand over messages or their bare bodies. */
export function toMessage(received: CollabMessage | CollabEnvelope): CollabMessage {
  return received instanceof CollabMessage ? received : new CollabMessage(received)
}

/** Whoever sent it has checked its form: this page, or the server. */
export function readEdit(message: CollabMessage): LessonMessage {
  const { type, data, clonedCard } = message.getBody()
  return { type, data, clonedCard } as LessonMessage
}
