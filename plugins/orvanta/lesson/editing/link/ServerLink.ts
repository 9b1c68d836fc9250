import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { type FailedRequest, isRefusal } from '#foundation/rest/request.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { boardAddress } from '#tenant-server/contract/lessons.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { addLBADecoration } from '../../model/decorateLesson.ts'
import type { Lesson } from '../../model/Lesson.ts'
import { LessonPersistence } from '../../model/LessonPersistence.ts'
import { isEditType } from '../../model/messages/applyLessonMessage.ts'
import { LESSON_REFUSAL, LONGEST_MESSAGE } from '../../model/messages/findRefusal.ts'
import { LESSON_MESSAGE_TYPE, type LessonMessage, type PresenceMessage } from '../../model/messages/LessonMessage.ts'
import { isRemoval } from '../../model/messages/writtenOn.ts'
import type { CollabState } from '../CollabStateHelper.ts'
import { LessonMessageFactory } from '../LessonMessageFactory.ts'
import { findTyped, goOnFrom } from '../typedTexts.ts'
import { ECHO_TIME, EchoWatch } from './EchoWatch.ts'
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
import { type Letter, Outbox } from './Outbox.ts'

const RETRY_TIME = 3000
const { LOST, RECONNECTED } = ConnectionManager.EVENTS
/** The lesson, or the whole school, has no room for what was written. */
const NO_ROOM: readonly string[] = [LESSON_REFUSAL.TOO_LARGE, LESSON_REFUSAL.NO_ROOM, MESSAGE_KEYS.noRoom]
/** Edits that waited when their page was hidden. Phones throw such pages away. */
const waitingEdits = new TabDrafts<CollabEnvelope[]>('lesson-edits')

interface OwnLetter extends Letter {
  sent: CollabMessage
  outcome?: Outcome
  /** Why the server has refused this text. It stays on the page until another takes its place, or there is room for it. */
  refusal?: string
}

/** Keeps a page's lesson and the server's the same, whatever the network does in between. */
export class ServerLink implements Link {
  readonly transmitter: Transmitter
  receiver: Receiver | undefined
  board: string | undefined
  private readonly transport: Transport
  private readonly listener: LinkListener
  private readonly lessonId: string
  private readonly outbox: Outbox<OwnLetter>
  private readonly watch = new EchoWatch()
  private readonly welcomed = withResolvers<void>()
  /** Who waits for the server's word on a selection, by its uid. */
  private readonly announcements = new Map<string | undefined, (refusal?: string) => void>()
  /** Of the confirmed lesson. */
  private revision: number
  /**
   * There from the server's welcome, which told the lesson's `revision`, until the connection is lost. Nothing is sent
   * without it, or it would overtake.
   */
  private line: { revision: number; packing?: Promise<void> } | undefined
  /** The changes that have come while the lesson is loaded again. */
  private held: CollabMessage[] | undefined
  private state: 'open' | 'closing' | 'closed' = 'open'
  private readonly stopFollowing: () => void

  constructor(lesson: Lesson, transport: Transport, listener: LinkListener) {
    this.lessonId = lesson.id
    this.revision = lesson.revision ?? -1
    this.outbox = new Outbox(lesson)
    this.transport = transport
    this.listener = listener
    this.transmitter = new transport.DataTransmitter()
    ConnectionManager.addListener(LOST, this.lose)
    ConnectionManager.addListener(RECONNECTED, this.greet)
    this.stopFollowing = onPageReturn(this.followQuestions)
    document.addEventListener('visibilitychange', this.keepWaiting)
    this.takeUpWaiting()
  }

  get lesson(): Lesson {
    return this.outbox.shown
  }

  get pending(): number {
    return this.outbox.size
  }

  /** Changes of which the server still has to say something. */
  private get awaited(): number {
    return this.pending - this.refusedTexts.length
  }

  private get refusedTexts(): OwnLetter[] {
    return this.outbox.letters.filter(({ refusal }) => refusal)
  }

  get isOpen(): boolean {
    return this.line !== undefined
  }

  /** Fails after ten seconds without a welcome, but goes on trying: what is edited meanwhile waits. */
  async join(): Promise<void> {
    const { pending } = this
    if (pending > 0) {
      this.watch.expect()
      // The page has to hold its lesson first.
      queueMicrotask(() => this.listener.onPendingChange(pending))
    }
    let hideNotice: (() => void) | undefined
    const late = withResolvers<void>()
    const timer = setTimeout(() => {
      hideNotice = showNotice({ type: 'error', text: lang.lesson.error.joinFailed, isLasting: true })
      late.reject(lang.lesson.error.joinFailed)
    }, ECHO_TIME)
    const welcomed = this.welcomed.promise.finally(() => {
      clearTimeout(timer)
      hideNotice?.()
    })
    void this.untilAnswered(async () => {
      await LessonPersistence.joinLesson(this.lessonId)
      await ConnectionManager.openConnection()
      if (this.state !== 'closed') this.listen()
    })
    await Promise.race([welcomed, late.promise])
  }

  send(message: LessonMessage, outcome?: Outcome): void {
    if (this.state === 'closed') {
      outcome?.onRefuse?.(LESSON_REFUSAL.NOT_SAVED)
      return
    }
    const own = this.replaceRefused(message)
    // What has come in beneath something that this page had removed was never on its screen.
    const seen = isRemoval(own) ? this.seenBefore(({ message }) => isRemoval(message)) : this.revision
    const sent = LessonMessageFactory.create(this.lessonId, own, seen)
    this.outbox.add({ uid: sent.getOriginatingMessageId()!, message: own, sent, outcome })
    this.listener.onPendingChange(1)
    this.watch.expect()
    this.keepWaiting()
    this.post(sent)
  }

  /** Without a connection nobody is in the way; the next welcome sorts it out. */
  async announce(message: PresenceMessage): Promise<string | undefined> {
    if (!this.line) return undefined
    const sent = LessonMessageFactory.create(this.lessonId, message)
    const uid = sent.getOriginatingMessageId()
    const { promise, resolve } = withResolvers<string | undefined>()
    const timer = setTimeout(() => resolve(undefined), ECHO_TIME)
    this.announcements.set(uid, resolve)
    this.post(sent)
    return promise.finally(() => {
      clearTimeout(timer)
      this.announcements.delete(uid)
    })
  }

  /** Goes on until all that waits is confirmed. */
  close(): void {
    if (this.state === 'open') this.state = 'closing'
    if (this.awaited > 0) return
    const [refused] = this.refusedTexts
    if (refused) this.shutOut(refused.refusal!)
    else this.end('collab no longer active')
  }

  private get waitingKey(): string {
    return `${PageUser.id} ${this.lessonId}`
  }

  /** Without what was only played with: the tab's next page may show the lesson itself. */
  private readonly keepWaiting = (): void => {
    if (!document.hidden) return
    const edits = this.outbox.letters.map(({ sent }) => sent.getBody()).filter(({ played }) => !played)
    if (edits.length === 0) return
    waitingEdits.set(
      this.waitingKey,
      edits.map((body) => ({ ...body, collaborationToken: undefined })),
    )
  }

  /** They keep their ids, by which the school knows those that have reached it after all. */
  private takeUpWaiting(): void {
    const waiting = waitingEdits.get(this.waitingKey) ?? []
    waitingEdits.delete(this.waitingKey)
    for (const body of waiting) {
      const sent = new CollabMessage(body)
      this.outbox.add({ uid: sent.getOriginatingMessageId()!, message: readEdit(sent), sent })
    }
  }

  private listen(): void {
    this.receiver ??= new this.transport.DataHandler({
      isLocalApp: false,
      lessonId: this.lessonId,
      onDataDidReceive: (_, message) => this.receive(toMessage(message)),
      onChannelDidConnect: this.greet,
    })
  }

  /** The server says nothing to a listener whom it turns away, or whose page listened already. To this it answers. */
  private readonly greet = (): void => {
    if (!this.receiver || this.line) return
    this.transmit(LessonMessageFactory.create(this.lessonId, { type: LESSON_MESSAGE_TYPE.LESSON_JOIN, data: {} }))
  }

  private readonly lose = (): void => {
    this.line = undefined
    for (const settle of this.announcements.values()) settle()
  }

  private post(message: CollabMessage): void {
    const { line } = this
    if (!line) return
    const packed = LessonMessageFactory.pack(message)
    if (!line.packing && !(packed instanceof Promise)) {
      this.transmit(packed)
      return
    }
    const turn = Promise.all([packed, line.packing]).then(([ready]) => {
      if (line.packing === turn) line.packing = undefined
      if (this.line !== line) return
      if (JSON.stringify(ready.getBody()).length <= LONGEST_MESSAGE) this.transmit(ready)
      else this.receive(toMessage({ ...message.getBody(), isError: true, errorMsg: LESSON_REFUSAL.TOO_LARGE }))
    })
    line.packing = turn
  }

  /** What doesn't get through stays in the outbox, and goes out again after the next welcome. */
  private transmit(message: CollabMessage): void {
    const sending = this.transmitter.transmit(message, true, this.lesson)
    Promise.resolve(sending).catch(() => ConnectionManager.drop())
  }

  private receive(message: CollabMessage): void {
    if (this.state === 'closed') return
    this.listener.onMessage(message)
    const { collabState, revision } = message.getBody()
    const settle = this.announcements.get(message.getOriginatingMessageId())
    if (collabState) this.welcome(collabState as CollabState, Number(revision))
    else if (settle) settle(message.getError())
    else if (isEditType(message.type)) this.takeChange(message)
    else if (message.getError() === LESSON_REFUSAL.ACCESS_DENIED) this.shutOut(LESSON_REFUSAL.ACCESS_DENIED)
    else if (!message.isError() && !message.isFromThisClient()) this.listener.onPresence(message)
  }

  private welcome(state: CollabState, revision: number): void {
    if (this.line) return
    this.line = { revision }
    for (const { sent } of this.outbox.letters) this.post(sent)
    if (revision !== this.revision) void this.reload()
    this.listener.onWelcome(state)
    this.welcomed.resolve()
  }

  private takeChange(message: CollabMessage): void {
    const letter = this.outbox.find(message.getOriginatingMessageId())
    const revision = Number(message.getBody().revision)
    const isNext = revision === this.revision + 1 && !message.getBody().repeated
    if (!message.isError() && !isNext && revision > this.revision) void this.reload()
    if (this.held) this.held.push(message)
    else if (letter) this.takeEcho(letter, message, isNext)
    else if (isNext) {
      this.revision = revision
      if (!this.isShownHere(message)) return
      const edit = readEdit(message)
      this.outbox.underlay(edit)
      this.listener.onLessonChange(message)
      this.retryRefused(edit)
    }
  }

  private isShownHere(message: CollabMessage): boolean {
    const { board } = message.getBody()
    return !board || board === boardAddress(PageUser.id ?? '', this.board ?? '')
  }

  private takeEcho(letter: OwnLetter, echo: CollabMessage, isNext: boolean): void {
    const { lesson } = this
    const refusal = echo.isError() ? (echo.getError() ?? LESSON_REFUSAL.NOT_SAVED) : undefined
    if (refusal && NO_ROOM.includes(refusal) && findTyped(letter.message)) {
      this.keepRefused(letter, refusal)
      return
    }
    if (isNext) {
      this.revision += 1
      const { data, clonedCard } = echo.getBody()
      const isAltered = clonedCard || JSON.stringify(data) !== JSON.stringify(letter.sent.getBody().data)
      this.outbox.confirm(letter, isAltered ? readEdit(echo) : undefined)
    } else this.outbox.takeOut(letter)

    this.followWaiting()
    this.listener.onPendingChange(-1)
    if (refusal) letter.outcome?.onRefuse?.(refusal)
    else letter.outcome?.onConfirm?.(echo.getBody())
    // Who is shut out may still be typing, and goes on from what was refused.
    if (refusal === LESSON_REFUSAL.ACCESS_DENIED) this.shutOut(refusal, letter)
    else if (refusal || this.lesson !== lesson) this.listener.onLessonChange()
    if (!refusal) this.retryRefused(letter.message)
    if (this.state === 'closing') this.close()
  }

  private followWaiting(): void {
    this.watch.relax()
    if (this.pending === 0) waitingEdits.delete(this.waitingKey)
    if (this.awaited > 0) this.watch.expect()
    const isHolding = this.refusedTexts.length > 0
    this.watch.hold(isHolding)
    if (!isHolding) this.listener.onTextsRefused([])
  }

  private keepRefused(letter: OwnLetter, refusal: string): void {
    const message = this.replaceRefused(letter.message, letter)
    if (message !== letter.message)
      Object.assign(letter, { message, sent: LessonMessageFactory.create(this.lessonId, message, this.revision) })
    letter.refusal = refusal
    this.followWaiting()
    const texts = this.refusedTexts.map(({ message }) => String(findTyped(message)?.value))
    this.listener.onTextsRefused(texts, refusal)
    if (this.state === 'closing') this.close()
  }

  /** Whoever writes on in a text that was too long goes on from the one that the server has. */
  private replaceRefused(message: LessonMessage, letter?: OwnLetter): LessonMessage {
    const typed = findTyped(message)
    const before = this.refusedTexts.find((one) => one !== letter && findTyped(one.message)?.id === typed?.id)
    if (!typed || !before) return message
    this.outbox.takeOut(before)
    this.listener.onPendingChange(-1)
    return goOnFrom(message, findTyped(before.message)?.old)
  }

  /** There may be room now that another text is shorter, or gone. */
  private retryRefused(change: LessonMessage): void {
    if (findTyped(change) || isRemoval(change)) for (const { sent } of this.refusedTexts) this.post(sent)
  }

  /** No message tells that another window has given a card questions, or taken them. */
  private readonly followQuestions = async (): Promise<void> => {
    const { lesson } = this
    const { cards } = await addLBADecoration({ ...lesson })
    if (this.line && cards !== lesson.cards) await this.reload()
  }

  /** The revision that this page had before all of its unconfirmed changes, or those of a kind. */
  private seenBefore(isMeant: (letter: OwnLetter) => boolean = () => true): number {
    const seen = this.outbox.letters.filter(isMeant).map(({ sent }) => Number(sent.getBody().seen))
    return seen.reduce((earliest, one) => Math.min(earliest, one), this.revision)
  }

  async reload(): Promise<void> {
    if (this.held) return
    const held: CollabMessage[] = []
    this.held = held
    const page = { signature: CollabMessage.signature, seen: this.seenBefore() }
    const answer = await this.untilAnswered(() => LessonPersistence.reloadLesson(this.lessonId, page, this.board))
    const { lesson: loaded, taken = [] } = answer ?? {}
    if (loaded) await addLBADecoration(loaded).catch((error) => ErrorLog.error('ServerLink -> reload', error))
    this.held = undefined
    if (!loaded || this.state === 'closed') return
    // A server that was set back to an earlier state has the last word too.
    this.revision = loaded.revision ?? 0
    const isWithin = (message: CollabMessage) =>
      !message.isError() && Number(message.getBody().revision) <= (loaded.revision ?? 0)
    // Taken out one by one, each would have all that waits laid on top anew.
    const echoed = held.filter(isWithin).map((message) => message.getOriginatingMessageId() ?? '')
    this.outbox.replace(loaded, [...taken, ...echoed])
    // First, as only the page's last lesson shows what others have changed meanwhile.
    this.listener.onLessonChange(undefined, true)
    for (const message of held) this.takeChange(message)
    // What was asked for before the connection was lost may be older than what this one has told.
    if (this.line && this.revision < this.line.revision) await this.reload()
  }

  /** Asks until the server answers. Its refusal ends the link. */
  private async untilAnswered<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
    while (this.state !== 'closed') {
      try {
        return await ask()
      } catch (error) {
        if (isFinal(error)) this.shutOut(LESSON_REFUSAL.ACCESS_DENIED)
        else await new Promise((resolve) => setTimeout(resolve, RETRY_TIME))
      }
    }
    return undefined
  }

  /** What still waits will never be stored. */
  shutOut(key: string, refused?: Letter): void {
    if (this.state === 'closed') return
    const { letters } = this.outbox
    this.end(key)
    for (const letter of [...letters].reverse()) this.outbox.takeOut(letter)
    waitingEdits.delete(this.waitingKey)
    if (letters.length > 0) this.listener.onPendingChange(-letters.length)
    const unsaved = refused ? [refused, ...letters] : letters
    this.listener.onShutOut(
      key,
      unsaved.map(({ message }) => message),
    )
  }

  private end(reason: string): void {
    if (this.state === 'closed') return
    this.state = 'closed'
    this.lose()
    this.watch.relax()
    this.welcomed.promise.catch(() => undefined)
    this.welcomed.reject(reason)
    ConnectionManager.removeListener(LOST, this.lose)
    ConnectionManager.removeListener(RECONNECTED, this.greet)
    this.stopFollowing()
    document.removeEventListener('visibilitychange', this.keepWaiting)
    this.receiver?.destroy?.()
    this.transmitter.destroy?.()
  }
}

/** Unlike the end of a sign-in, which its user can begin again. */
function isFinal(error: unknown): boolean {
  return isRefusal(error) && [400, 403].includes((error as FailedRequest).status)
}
