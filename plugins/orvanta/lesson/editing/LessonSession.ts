import type { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showError, showNotice } from '#foundation/notices/showNotice.ts'
import { reasonOf } from '#foundation/notices/showRefusal.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { Flow } from '#foundation/utils/Flow.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { CLASS_BOARD } from '#tenant-server/contract/lessons.ts'
import { showLeftText } from '#ui-kit/modals/showLeftText.tsx'
import { isForClassOnly } from '../model/classOnly.ts'
import type { Lesson } from '../model/Lesson.ts'
import { LessonPersistence } from '../model/LessonPersistence.ts'
import { LESSON_REFUSAL } from '../model/messages/findRefusal.ts'
import { nameSeenTexts } from '../model/messages/joinTexts.ts'
import type { LessonMessage } from '../model/messages/LessonMessage.ts'
import { openLesson } from '../model/openLesson.ts'
import { isInk } from '../model/operations/resizeCard.ts'
import { isWriting, notePlayed, noteWriting, type PlayedComponent, withoutPlayed } from '../model/played.ts'
import { flushPendingChanges, flushWholePage, readDraft, reportFinishedChanges } from '../stage/card/pendingChanges.ts'
import { comingEdits } from './comingEdits.ts'
import { describeForStage } from './describeForStage.ts'
import type { CardUpdateMessage, EditEvent } from './EditEvent.ts'
import { EditHistory, type HistoryRecord } from './EditHistory.ts'
import { findWorkEnd, followWork } from './followWork.ts'
import { LessonDataHandler } from './LessonDataHandler.ts'
import { LessonDataTransmitter } from './LessonDataTransmitter.ts'
import type { LessonEditingParams } from './LessonEditingParams.ts'
import { LessonEditingState } from './LessonEditingState.ts'
import { type Link, type LinkListener, type Outcome, readEdit, type Transport } from './link/Link.ts'
import { LocalLink } from './link/LocalLink.ts'
import { ServerLink } from './link/ServerLink.ts'
import { OfflineCollabStub } from './OfflineCollabStub.ts'
import { Presence } from './Presence.ts'
import { ToolPanels } from './ToolPanels.ts'
import { typedTexts } from './typedTexts.ts'

const MESSAGES_KEPT = 100
const NOTICE_DELAY = 1200
const NOTICE_TIME = 8000
/** Enough of a text that isn't stored to find it on its card. */
const SHOWN_LETTERS = 40
const STOP_SHARING = 'lesson.openCollaboration.stopSharing'

/** One opened lesson: takes each change to where it is kept, and tells the page once when an operation is over. */
export class LessonSession {
  readonly params: LessonEditingParams
  readonly lessonEditingState = LessonEditingState.create()
  readonly history = new EditHistory()
  readonly presence: Presence = new Presence(this)
  readonly panels: ToolPanels = new ToolPanels(this)
  link: Link
  /** Settles when the lesson's channel is joined. */
  readonly started: Promise<void>
  /** The latest messages that have come, for finding faults. */
  readonly _messageHistory: CollabMessage[] = []
  cardUpdateMessages: CardUpdateMessage[] = []
  /** When the lesson last changed by somebody's will, whether or not that can be undone. */
  changedAt: number | undefined
  private active = true
  private depth = 0
  private isNoticeDue = false
  /** Something that others have done is in the lesson, but the page hasn't been told. */
  private hidesOthers = false
  /** The page would stand still for as long as others change a card that is slow to draw. */
  private readonly others = new Flow<void>(() => {
    if (this.hidesOthers) this.tellPage()
  })
  private notes: CardUpdateMessage[] = []
  /** The event that is being carried out, if its changes are a step to undo. */
  step: EditEvent | null = null
  /** Whether what is being done only plays with the lesson. */
  played = false
  /** Whether what is being done only shows the lesson: a page is turned, or a card hides what it hides at first. */
  isShowing = false
  /** What has been played with on this page, by the component's id. None where the lesson is only edited. */
  playground: Map<string, PlayedComponent> | undefined
  /** What can't be stored any more, from when this page may edit no longer until its user has been told. */
  private unsaved: LessonMessage[] | undefined
  /** Why this page may edit no longer, once its user has been told, and what a presenting teacher has done since. */
  private ended: { text: string; since: LessonMessage[]; stopGuarding: () => void } | undefined
  /** Of which the user will be told in a moment. */
  private refused: { message: LessonMessage; key: string }[] = []
  private hideRefusal: (() => void) | undefined
  private hideRefusedTexts: (() => void) | undefined
  private stopFollowing: (() => void) | undefined
  private readonly listener = this.createListener()

  constructor(params: LessonEditingParams) {
    this.params = params
    this.playground = params.isPresenter ? new Map() : undefined
    this.link = createLink(params, this.listener)
    if (params.isPresenter) this.link.board = CLASS_BOARD
    this.lessonEditingState.currentLesson = this.lesson
    this.started = params.lesson ? this.start() : Promise.resolve()
    // The teacher has been told by then, so nobody has to wait for it.
    this.started.catch(() => undefined)
  }

  get lesson(): Lesson {
    return this.link.lesson
  }

  isActive(): boolean {
    return this.active
  }

  /** What is written in an open form, and not saved there yet. */
  get draft(): Partial<Lesson> | undefined {
    return readDraft()
  }

  /** Has the page report what it still holds: ink and text on the stage, and what was written in a form. */
  flush(): void {
    flushWholePage()
  }

  /** The same, but for what the teacher is in the middle of. */
  reportFinished(): void {
    reportFinishedChanges()
  }

  /** Changes that haven't reached the server yet still go there, also those that are still being made ready. */
  destroy(): void {
    if (!this.active) return
    flushPendingChanges()
    // To co-editors, the tab's next page of this lesson is the same one.
    this.operate(() => this.presence.letGo(), { silent: true })
    this.active = false
    const left = typedTexts(this.ended?.since ?? [])
    if (left) showLeftText(left, this.ended!.text)
    this.ended?.stopGuarding()
    this.stopFollowing?.()
    comingEdits.afterwards(() => this.link.close())
  }

  /** Applies an own change and sends it. */
  commit(message: LessonMessage, outcome: Outcome = {}): void {
    this.unsaved?.push(message)
    // A class still sees it.
    if (this.unsaved && !this.params.isPresenter) {
      outcome.onRefuse?.(LESSON_REFUSAL.NOT_SAVED)
      return
    }
    if (this.params.isPresenter) this.ended?.since.push(message)
    const before = this.lesson
    let record: HistoryRecord | undefined
    // A copy, so that whoever raised the event can't change the lesson by changing its records.
    const { playground } = this
    const played = this.played || (this.isBeforeClass && isForClassOnly(before, message))
    const { board } = this.link
    const sent = { ...nameSeenTexts(before, message), ...(board && { board, played }) }
    const own: LessonMessage = JSON.parse(JSON.stringify(sent))
    this.link.send(own, {
      onConfirm: (echo) => {
        if (echo.isSpared) this.showRefusal(LESSON_REFUSAL.CHANGED_SINCE)
        outcome.onConfirm?.(echo)
      },
      onRefuse: (key) => {
        // Its panel has closed. Who may edit no more gets all texts back at once.
        const isSavedForm = own.type === 'lessonMetaUpdate' && key !== LESSON_REFUSAL.ACCESS_DENIED
        if (record) this.history.forget(record)
        if (outcome.onRefuse) outcome.onRefuse(key)
        else if ((this.ended || isSavedForm) && typedTexts([own])) showLeftText(typedTexts([own]), textOf(key))
        else if (own.type === 'componentCreate' || key === LESSON_REFUSAL.GONE) this.tellSoon(own, key)
        else this.tellRefusal(key)
      },
    })
    // Ink comes in batches, a whole line of writing at a time, but a slip of the pen is one stroke.
    if (own.type === 'componentCreate' && isInk(own.data.component)) this.history.closeStep()
    // Sharing is no work on the lesson.
    if (own.type !== 'lessonShareUpdate') record = this.recordStep(before)
    if (playground) {
      const shown = { lesson: before, changes: playground }
      const latest = isWriting(shown, own, played)
        ? noteWriting(shown, own).latest
        : notePlayed(before, this.lesson, withoutPlayed(shown))
      for (const one of latest) playground.set(one.id, one)
    }
    this.noteChange(before, own)
  }

  /** What was made for one presentation, or lies in a file, is kept as the class leaves it. */
  private get isBeforeClass(): boolean {
    const { isPresenter, isLocalApp } = this.params
    return Boolean(isPresenter && !isLocalApp && !this.lesson.temporary)
  }

  recordStep(before: Lesson): HistoryRecord | undefined {
    const { step, lesson } = this
    if (!step || lesson === before) return undefined
    return Object.assign(this.history.record(step, { before, after: lesson }), { played: this.played })
  }

  /** Runs an operation, and tells the page afterwards unless it is silent. What others have done may have to wait. */
  operate<Result>(
    work: () => Result,
    { silent = false, isOthers = false, step = this.step, played = this.played, isShowing = this.isShowing } = {},
  ): Result {
    const outer = { step: this.step, played: this.played, isShowing: this.isShowing }
    Object.assign(this, { step, played, isShowing })
    this.depth += 1
    try {
      return work()
    } finally {
      Object.assign(this, outer)
      if (this.depth === 1 && this.isNoticeDue) this.presence.followLesson()
      this.depth -= 1
      if (this.depth === 0 && this.isNoticeDue) {
        this.isNoticeDue = false
        this.hidesOthers ||= isOthers
        if (isOthers) this.others.add()
        else this.tellPage(silent)
      }
    }
  }

  _notifyChange(): void {
    this.operate(() => {
      this.isNoticeDue = true
    })
  }

  /** In place of the notes that the operation's messages have left. */
  leaveNotes(notes: CardUpdateMessage[]): void {
    this.notes = notes
  }

  tellRefusal(key: string): void {
    if (key !== LESSON_REFUSAL.GONE && key !== LESSON_REFUSAL.ACCESS_DENIED) this.showRefusal(key)
  }

  /** What was written meanwhile in a new box that found no place is refused just after it, and given back. */
  private tellSoon(message: LessonMessage, key: string): void {
    this.refused.push({ message, key })
    if (this.refused.length > 1) return
    setTimeout(() => {
      const typed = typedTexts(this.refused.map(({ message }) => message))
      const reason = this.refused.find(({ key }) => key !== LESSON_REFUSAL.GONE)?.key ?? LESSON_REFUSAL.GONE
      this.refused = []
      if (typed) showLeftText(typed, textOf(reason))
      else this.tellRefusal(reason)
    }, NOTICE_DELAY)
  }

  private showRefusal(key: string): void {
    this.hideRefusal?.()
    this.hideRefusal = showNotice({ type: 'error', text: textOf(key), timeout: NOTICE_TIME })
  }

  /** The desktop shell's lesson service, for the lessons that it keeps. */
  get shell() {
    return DesktopBridge.isDesktopApp() && this.params.isLocalApp ? DesktopBridge.lessonService : undefined
  }

  private async start(): Promise<void> {
    const joining = this.link.join()
    if (this.link instanceof ServerLink && !this.params.isPresenter) this.stopFollowing = followWork(this.lesson.id)
    // The page shows the lesson without waiting for the server, but only once it holds this controller.
    queueMicrotask(() => this._notifyChange())
    // The page may have been loaded anew since the teacher was told.
    if (this.lesson.isLastShowing) showError(lang.lesson.error.deletedLesson.title)
    await joining
  }

  private noteChange(before: Lesson, message?: LessonMessage, remote = false): void {
    if (this.lesson !== before && !this.isShowing) this.changedAt = Math.max(Date.now(), (this.changedAt ?? 0) + 1)
    this.lessonEditingState.currentLesson = this.lesson
    if (message) for (const note of describeForStage(before, this.lesson, message)) this.notes.push({ ...note, remote })
    this.operate(() => this._notifyChange(), { isOthers: remote })
  }

  private tellPage(silent = false): void {
    if (this.notes.length > 0) this.cardUpdateMessages = this.notes
    this.notes = []
    if (silent) return
    this.hidesOthers = false
    if (this.active) this.params.onChange?.(this.lesson)
  }

  private createListener(): LinkListener {
    return {
      onMessage: (message) => {
        if (this._messageHistory.push(message) > MESSAGES_KEPT) this._messageHistory.shift()
        if (message.type === 'cardSelect') this.shell?.fetchCurrentCard?.()
      },
      onLessonChange: (cause, isReloaded) => {
        const message = cause && readEdit(cause)
        const isNews = this.lesson !== this.lessonEditingState.currentLesson
        if (message && isNews) this.history.noteOthers(this.lesson, message)
        if (isReloaded) this.history.noteReload(this.lessonEditingState.currentLesson!, this.lesson)
        this.noteChange(this.lessonEditingState.currentLesson!, message, true)
        if (cause && this.endsSharing(cause)) this.leave(STOP_SHARING)
        // What this page had removed is back, as somebody was writing on it.
        if (cause && cause.getBody().removedBy === cause.signature) this.showRefusal(LESSON_REFUSAL.CHANGED_SINCE)
      },
      onPresence: (message) => this.active && this.operate(() => this.presence.receive(message), { isOthers: true }),
      onWelcome: (state) => this.active && this.operate(() => this.presence.welcome(state)),
      onPendingChange: (by) => this.active && this.params.onPendingSavesDidChange?.(by),
      onTextsRefused: (texts, key) => {
        this.hideRefusedTexts?.()
        const isRefused = texts.length > 0
        const { tooLongMsg } = lang.user.editAccount.validationMsgs
        const reason = !key || key === LESSON_REFUSAL.TOO_LARGE ? tooLongMsg : textOf(key)
        const starts = texts.map(startOf)
        const text = [reason, ...starts].join('<br/>')
        this.hideRefusedTexts =
          isRefused && this.active ? showNotice({ type: 'error', text, isLasting: true }) : undefined
        if (this.active) this.params.onTextsRefused?.(isRefused)
      },
      onShutOut: (key, unsaved) => {
        this.hideRefusedTexts?.()
        const isLeaving = this.active && !this.params.isPresenter
        if (this.active) this.unsaved = unsaved
        if (this.active && !isLeaving) this.keepOnPage()
        void this.explainEnd(key, isLeaving, unsaved)
      },
    }
  }

  private async explainEnd(key: string, isLeaving: boolean, unsaved: readonly LessonMessage[]): Promise<void> {
    const work = await findWorkEnd(this.lesson.id)
    if (isLeaving) AppRouter.navigate(work?.route ?? '/')
    const explained = work?.text ?? explainEnd(this.lesson, key)
    setTimeout(async () => {
      const text = await explained
      if (this.active) flushPendingChanges()
      this.unsaved = undefined
      if (this.active) this.goOnUnsaved(text)
      clearNotices()
      const typed = typedTexts(unsaved)
      if (typed) showLeftText(typed, text)
      else showNotice({ type: key === STOP_SHARING || work ? 'info' : 'error', text, timeout: NOTICE_TIME })
    }, NOTICE_DELAY)
  }

  /** Closing the tab would take what is written from now on, which is given back when the page is left. */
  private goOnUnsaved(text: string): void {
    const since: LessonMessage[] = []
    const stopGuarding = guardLeaving(
      () => typedTexts(since) !== '',
      async () => true,
    )
    this.ended = { text, since, stopGuarding }
  }

  /** A class goes on with the lesson that its teacher may no longer edit. What is done to it from now on isn't stored. */
  private keepOnPage(): void {
    this.link = new LocalLink({ ...this.lesson, editAccess: false }, NOWHERE, this.listener)
    void this.link.join()
    this.noteChange(this.lesson)
  }

  /** The owner, and whoever the lesson was shared with by name, go on editing. */
  private endsSharing(message: CollabMessage): boolean {
    const { lostBy } = message.getBody()
    return Array.isArray(lostBy) && lostBy.includes(this.presence.me)
  }

  private leave(key: string): void {
    if (this.link instanceof ServerLink) this.link.shutOut(key)
  }
}

/** Nobody may edit a lesson that has been deleted meanwhile, not even its owner. */
async function explainEnd({ id }: Lesson, key: string): Promise<string> {
  const isDeleted =
    key === LESSON_REFUSAL.ACCESS_DENIED &&
    (await LessonPersistence.getLessonById(id).then(
      ({ deleted, isLastShowing }) => deleted || isLastShowing,
      () => false,
    ))
  return isDeleted ? lang.lesson.error.deletedLesson.title : textOf(key)
}

function startOf(html: string): string {
  const text = TextUtils.get(html).trim()
  return text.length > SHOWN_LETTERS ? `${text.slice(0, SHOWN_LETTERS)}…` : text
}

export function textOf(key: string): string {
  return reasonOf(key) ?? key
}

const NOWHERE: Transport = { DataTransmitter: OfflineCollabStub, DataHandler: OfflineCollabStub }

function createLink(params: LessonEditingParams, listener: LinkListener): Link {
  const lesson = openLesson(params.lesson ?? {})
  if (!params.lesson || lesson.deleted || lesson.editAccess === false) return new LocalLink(lesson, NOWHERE, listener)

  const loopback = DesktopBridge as Partial<Transport>
  const usual = params.isLocalApp
    ? loopback
    : { DataTransmitter: LessonDataTransmitter, DataHandler: LessonDataHandler }
  const transport = {
    DataTransmitter: params.DataTransmitter ?? usual.DataTransmitter ?? OfflineCollabStub,
    DataHandler: params.DataHandler ?? usual.DataHandler ?? OfflineCollabStub,
  } as Transport
  const isLocal = params.isLocalApp || transport.DataTransmitter === OfflineCollabStub
  return new (isLocal ? LocalLink : ServerLink)(lesson, transport, listener)
}
