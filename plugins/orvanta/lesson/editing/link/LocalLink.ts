/*
 * Changes the page's lesson at once and reports each own change as confirmed within the same call.
 * What comes in through the receiver goes to the listener first, and then either counts as
 * presence or is laid on the lesson as an edit. Both ways meet in `round`, by which an echo that
 * arrives during the sending finds its outcome.
 */
import type { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Lesson } from '../../model/Lesson.ts'
import { isEditType } from '../../model/messages/applyLessonMessage.ts'
import type { LessonMessage, PresenceMessage } from '../../model/messages/LessonMessage.ts'
import { LessonMessageFactory } from '../LessonMessageFactory.ts'
import { applyOnPage } from './applyOnPage.ts'
import {
  type Link,
  type LinkListener,
  type Outcome,
  type Receiver,
  readEdit,
  type Transmitter,
  type Transport,
  toMessage,
} from './Link.ts'

/** For a lesson that no server keeps. Its messages go round the desktop shell's loopback, or nowhere. */
export class LocalLink implements Link {
  lesson: Lesson
  readonly pending = 0
  readonly isOpen = true
  readonly transmitter: Transmitter
  receiver: Receiver | undefined
  board: string | undefined
  private readonly transport: Transport
  private readonly listener: LinkListener
  /** The message that is going round just now, and its echo. */
  private round: { uid?: string; echo?: CollabMessage } = {}

  constructor(lesson: Lesson, transport: Transport, listener: LinkListener) {
    this.lesson = lesson
    this.transport = transport
    this.listener = listener
    this.transmitter = new transport.DataTransmitter()
  }

  async join(): Promise<void> {
    // A second call keeps the receiver that is there.
    this.receiver ??= new this.transport.DataHandler({
      isLocalApp: true,
      lessonId: this.lesson.id,
      onDataDidReceive: (_, message) => this.receive(toMessage(message)),
      onChannelDidConnect: () => undefined,
    })
  }

  async reload(): Promise<void> {}

  send(message: LessonMessage, outcome?: Outcome): void {
    // Comes before the sending, because the transmitter is handed the lesson too and has to get it
    // with the change in it.
    this.lesson = applyOnPage(this.lesson, message)
    this.listener.onPendingChange(1)
    const echo = this.transmit(message)
    this.listener.onPendingChange(-1)
    outcome?.onConfirm?.(echo)
  }

  async announce(message: PresenceMessage): Promise<undefined> {
    this.transmit(message)
  }

  close(): void {
    this.receiver?.destroy?.()
    this.transmitter.destroy?.()
  }

  /** Answers with the echo, or without one with what was sent. */
  private transmit(message: LessonMessage | PresenceMessage) {
    const sent = LessonMessageFactory.create(this.lesson.id, message)
    // Kept in a local variable as well: if a listener sends something during this round,
    // `this.round` becomes another, and this call still reads its own echo.
    const round: typeof this.round = { uid: sent.getOriginatingMessageId() }
    this.round = round
    const sending = this.transmitter.transmit(sent, true, this.lesson)
    // Takes a plain value as well as a promise. A failed sending is only logged, and the change
    // stays on the page.
    Promise.resolve(sending).catch((error) => ErrorLog.error('LocalLink -> transmit', error))
    // Read without waiting, so only an echo that came during `transmit` counts.
    return (round.echo ?? sent).getBody()
  }

  private receive(message: CollabMessage): void {
    if (message.getOriginatingMessageId() === this.round.uid) this.round.echo = message
    this.listener.onMessage(message)
    // Own edits are in the lesson since `send`, and would otherwise be applied twice.
    if (message.isFromThisClient() || message.isError()) return
    if (!isEditType(message.type)) {
      this.listener.onPresence(message)
      return
    }
    this.lesson = applyOnPage(this.lesson, readEdit(message))
    this.listener.onLessonChange(message)
  }
}
