import { logService } from '#common/LogService.ts'
import { USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { BUILDER_ROUTES, showsPollKey, WHITEBOARD_HASH } from '#common/shell/BUILDER_ROUTES.ts'
import { type LocalFile, readDataAddress } from '#common/shell/localFiles.ts'
import type { SessionState } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isWindowOnTop } from '#common/shell/windowUtils.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { oneRun } from '#foundation/events/oneRun.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { Turns } from '#host/Turns.ts'
import { LESSON_EVENT } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { Card, NewLesson } from '#lesson/model/Lesson.ts'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { answerBuilderCommands, getCurrentEntityDetails, settleChanges } from '../../utils/builderPage.ts'
import { toBase64 } from '../../utils/toBase64.ts'
import { analyticsService } from '../analyticsService.ts'
import { pdfExportService } from '../converters/pdfExportService.ts'
import { createUnaskedWriter } from '../createUnaskedWriter.ts'
import { openEntity } from '../openEntity.ts'
import { uploadEntity } from '../uploadEntity.ts'
import { EVENTS } from './EVENTS.ts'
import { type InsertedResource, insertLocalFile, type Use } from './insertLocalFile.ts'
import { chooseFile, showInsertError, showLoadError, showSaveError } from './lessonDialogs.ts'
import { type LessonManager, OpenLesson } from './OpenLesson.ts'
import { requestPollData, requestPollResponse } from './requestPollData.ts'

const WRITE_INTERVAL = 1000
/** How many times as long as it has taken the next write waits, and for how many milliseconds at most: a crash loses them. */
const REST = 4
const LONGEST_REST = 10_000
/** In pixels of a page's longer side, as schools draw it. */
const PAGE_SIZE = 1920
const COPYING = ['copy', 'cut'] as const

const isWhiteboardWindow = () => host.windowId === WINDOW_ID.WHITEBOARD

/** Keeps the lesson that this page shows in its working copy, puts files into it, and saves it into a file. */
export class LessonService {
  readonly EVENTS = EVENTS
  readonly requestPollData = requestPollData
  readonly requestPollResponse = requestPollResponse
  private open: OpenLesson | undefined
  private next = withResolvers<OpenLesson | undefined>()
  private timer: ReturnType<typeof setInterval> | undefined
  private nextWrite = 0
  /** After a write of this lesson, in milliseconds. */
  private rest = 0
  private readonly writeUnasked = createUnaskedWriter('lesson', () => Boolean(this.open?.isWhiteboard))
  private readonly insertions = new Turns()
  /** A second Ctrl+S must not open a second dialog. */
  private readonly saveOnce = oneRun((saveAs: boolean) => this.saveIntoFile(saveAs))

  constructor() {
    answerBuilderCommands(BUILDER_ROUTES.LESSON_BUILDER_ROUTE, {
      exit: () => this.exitWithDirtyCheck(),
      activeCards: () => this.open?.manager.getActiveCards(),
      containerFolder: () => this.containerFolder,
    })
  }

  setLessonManager(manager: LessonManager): void {
    const open = new OpenLesson(manager, isWhiteboardWindow() && location.hash === WHITEBOARD_HASH)
    this.bindWindowManagerEvents()
    this.announce(open)
    if (isWhiteboardWindow()) host.sendTo('wheel', 'whiteboard-ready')
    const prepared = open.isWhiteboard ? openEntity.recoverWhiteboards(open.containerFolder) : open.readState()
    prepared.catch((error) => logService.error('LessonService -> setLessonManager', error))
  }

  get isReady(): boolean {
    return this.open !== undefined
  }

  /** The lesson that the page shows, or is about to; nothing when that can't be loaded. */
  whenOpen(): Promise<OpenLesson | undefined> {
    return this.open ? Promise.resolve(this.open) : this.next.promise
  }

  /** The lesson of a working copy, with all ids and with local addresses for its files. */
  async getFullyLoadedLesson(containerFolder: string): Promise<NewLesson> {
    // A page that begins may take the place of a crashed one. Later, a draft may have been given up just now.
    if (!this.open) await openEntity.recoverDraft('lesson', containerFolder)
    return (await openEntity.readDocument('lesson', containerFolder)).document
  }

  /** To turn a page in front of a class must not take as long as to store a day's writing. */
  async onCardSelect(): Promise<void> {
    await this.writeNowAndThen()
  }

  /** All that the page shows, as main asks for it before the page goes. */
  async writeNow(): Promise<void> {
    if (!this.open || this.open.isReleased) return
    this.open.manager.flush()
    await this.open.writeChanges()
  }

  /** Before another window shows the lesson: with what is still being inserted. */
  async writeAll(): Promise<void> {
    await this.insertions.allEnded()
    await this.writeNow()
  }

  async saveLesson(lesson: NewLesson): Promise<NewLesson> {
    if (!this.open || lesson.lessonContainerFolder !== this.open.containerFolder) return Promise.reject()
    await this.open.write(lesson)
    return lesson
  }

  /** Whether the lesson's file lacks something, also from before this page, or that is still being inserted. */
  hasUnsavedChanges(): boolean {
    this.open?.manager.flush()
    return Boolean(this.open?.isDirty || this.open?.hasUnwrittenChanges || this.insertions.isBusy)
  }

  /**
   * Saves into the lesson's file. The teacher chooses one for a new lesson, and whenever it is saved as another. A
   * failure has been shown when it rejects.
   */
  saveLessonLocal(saveAs = false): Promise<void> {
    return this.saveOnce(saveAs)
  }

  /** Sends the lesson's file to the school, saved first where it lacks something. */
  async uploadLesson(_lesson?: object, isSent = true): Promise<void> {
    if (!(await this.open?.readState())?.fileName || this.hasUnsavedChanges()) await this.saveLessonLocal()
    if (!isSent || !this.open) return
    analyticsService.capture(EVENT_TYPES.LESSON_UPLOADED)
    await uploadEntity('lesson', this.open.containerFolder)
  }

  onPreviewDidToggle(isOn: boolean): void {
    if (isOn) analyticsService.capture(EVENT_TYPES.OPEN_LESSON_PREVIEW)
  }

  /** Tells the wheel the current card, and the strip whether there are polls. The manager asks just before it goes on. */
  readonly fetchCurrentCard = (): void =>
    queueMicrotask(() => {
      const card = this.open?.manager.getCurrentCard()
      if (isWhiteboardWindow()) {
        host.windows.shared.set(showsPollKey, card?.type === CARD_TYPE.POLL)
        this.handleRequestHasPollingCards()
      }
      if (card && isWindowOnTop(host.windowId))
        host.sendTo('wheel', 'active-card', { card, index: card.ordinal ?? 0, sender: host.windowId })
    })

  hasPollingCards(): void {
    host.windows.events.emit(EVENTS.POLLING_CARDS_QUERY)
  }

  async handleLocalInsert(): Promise<void> {
    await this.insert(await chooseFile('component'), 'component')
  }

  async handleLocalDropFile(file: File | { filePath: string }): Promise<void> {
    await this.insert('filePath' in file ? file.filePath : await pathOrPicture(file), 'component')
  }

  async handleLocalBackgroundChange(_lesson: object, card?: Card): Promise<void> {
    await this.insert(await chooseFile('background'), 'background', card)
  }

  async handleBase64Insert(address: string): Promise<void> {
    await this.insert(readDataAddress(address), 'component')
  }

  /** Nothing when the teacher cancels, or has been told why the sound can't be used. */
  async handleAudioFileSelect(): Promise<InsertedResource | undefined> {
    return this.insert(await chooseFile('sound'), 'sound')
  }

  /** The picture of a page for which the lesson's file has none, as a data address. */
  async drawPage(document: string, page: number): Promise<string> {
    const canvas = await pdfExportService.drawPage(document, page, PAGE_SIZE)
    const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.9))
    if (!picture) throw new Error('A page of the document is too large to be drawn')
    return `data:${picture.type};base64,${await toBase64(picture)}`
  }

  /** Closes the builder. With a lesson, which another window shows by now, the working copy stays and nothing is asked. */
  async exitBuilder(lesson?: object): Promise<void> {
    if (lesson) await this.exitBuilderInternal(true)
    else await this.exitWithDirtyCheck()
    if (host.windowId === WINDOW_ID.BUILDER) host.send('web-app-close', { type: 'builder' })
  }

  /** Lets go of the lesson and removes its working copy. Rejects with the reason when the teacher stays. */
  async exitWithDirtyCheck(): Promise<void> {
    // Whoever has just pressed Save needs no question for it.
    await this.saveOnce.running?.catch(() => {})
    const { containerFolder } = this
    const state = containerFolder && (await openEntity.getState('lesson', containerFolder))
    // What an earlier session left behind stays for the next one, if this page has not even loaded it.
    const keepFolder = !state || (!this.open && state.dirty)
    if (!keepFolder && (state.dirty || this.hasUnsavedChanges()))
      await settleChanges(state.fileName !== '', (saveAs) => this.saveToLeave(saveAs))
    await this.exitBuilderInternal(keepFolder)
  }

  /** The file of a long lesson takes a while, in which its teacher may go on writing: that belongs to it, too. */
  async saveToLeave(saveAs = false): Promise<void> {
    await this.saveLessonLocal(saveAs)
    this.open?.manager.flush()
    if (this.open?.hasChangedSinceSave || this.insertions.isBusy) await this.saveToLeave()
  }

  async exitBuilderInternal(keepFolder: boolean): Promise<void> {
    const { containerFolder, open } = this
    const clear = async () =>
      containerFolder && !keepFolder && openEntity.clearExtractedEntity('lesson', containerFolder)
    await (open ? open.release(clear) : clear())
    this.unbindWindowManagerEvents()
    this.open = undefined
  }

  /** Keeps the plain whiteboard as a lesson file. A failure is shown, and the whiteboard stays as it is. */
  async exportWhiteboardAsLesson(): Promise<void> {
    const { open } = this
    if (!open?.isWhiteboard) return
    try {
      await this.insertions.allEnded()
      open.manager.flush()
      await open.writeChanges()
      await open.release(() => openEntity.keepWhiteboard(open.containerFolder))
    } catch (error) {
      logService.error('LessonService -> exportWhiteboardAsLesson', error)
      return Promise.reject(await showSaveError(error, { isWhiteboard: true }))
    }
  }

  /** The presenter has asked about the changes of a stored lesson before. */
  async exitWhiteboard(): Promise<void> {
    if (!this.open?.isWhiteboard) await this.exitBuilderInternal(false)
    host.send('whiteboard-exit')
  }

  async resetWhiteboard(): Promise<void> {
    const manager = this.open?.manager
    if (!manager) return
    await manager.resetAsWhiteboard()
    this.announce(new OpenLesson(manager, true))
  }

  async handleLessonLoadError(error: unknown): Promise<void> {
    logService.error('LessonService -> handleLessonLoadError', error)
    await showLoadError()
    this.announce(undefined)
    if (!isWhiteboardWindow()) host.send('web-app-close', { type: 'builder' })
  }

  bindWindowManagerEvents(): void {
    this.unbindWindowManagerEvents()
    this.listen('on')
    addEventListener('beforeunload', this.writeChanges)
    for (const name of COPYING) addEventListener(name, this.noteCopy)
    this.timer = setInterval(this.writeNowAndThen, WRITE_INTERVAL)
  }

  unbindWindowManagerEvents(): void {
    this.listen('off')
    removeEventListener('beforeunload', this.writeChanges)
    for (const name of COPYING) removeEventListener(name, this.noteCopy)
    clearInterval(this.timer)
  }

  private listen(how: 'on' | 'off'): void {
    const { events } = host.windows
    events[how](EVENTS.CURRENT_CARD_REQUEST, this.handleCurrentCardRequest)
    events[how](EVENTS.INSERT_LOCAL_IMAGE, this.handleImageInsert)
    if (!isWhiteboardWindow()) return
    events[how](EVENTS.POLLING_CARDS_QUERY, this.handleRequestHasPollingCards)
    events[how](EVENTS.SESSION_STATE, this.updatePollCardWithSession)
  }

  private announce(open: OpenLesson | undefined): void {
    this.open = open
    this.nextWrite = 0
    this.rest = 0
    this.next.resolve(open)
    this.next = withResolvers()
    this.fetchCurrentCard()
  }

  private get containerFolder(): string | undefined {
    return this.open?.containerFolder ?? getCurrentEntityDetails()?.entityId
  }

  /**
   * A board full of writing takes seconds to store, in which neither its page nor the wheel could do anything else. So it
   * rests between two writes, and for as long again at most it waits until the pen pauses.
   */
  private readonly writeNowAndThen = async (): Promise<void> => {
    const start = performance.now()
    if (start < this.nextWrite || this.open?.isBeingWritten) return
    const { hasUnwrittenChanges, manager } = this.open ?? {}
    const isWriting = hasUnwrittenChanges && Date.now() - manager!.changedAt! < WRITE_INTERVAL
    if (isWriting && start < this.nextWrite + this.rest) return
    this.nextWrite = start + LONGEST_REST
    await this.writeChanges()
    const end = performance.now()
    const rest = Math.min(REST * (end - start), LONGEST_REST)
    if (hasUnwrittenChanges) this.rest = rest
    this.nextWrite = end + rest
  }

  private readonly writeChanges = async (): Promise<void> => {
    await this.writeUnasked(async () => {
      if (!this.open?.isReleased) this.open?.manager.reportFinished()
      await this.open?.writeChanges()
      await this.open?.keepDraft().catch((error) => logService.warn('LessonService -> keepDraft', error))
    })
  }

  /** What is copied may be pasted into a lesson that is opened after this one. */
  private readonly noteCopy = (): void => {
    if (!this.open) return
    openEntity.noteCopy(this.open.containerFolder).catch((error) => logService.warn('LessonService -> noteCopy', error))
  }

  private async saveIntoFile(saveAs: boolean): Promise<void> {
    const { open } = this
    if (!open) return Promise.reject()
    const { manager } = open
    const before = manager.lesson.name ?? ''
    const rename = async (name: string) => {
      if (name === (manager.lesson.name ?? '')) return
      await manager.handleLessonEvent({ type: LESSON_EVENT.LESSON_PROPERTIES_CHANGED, data: { changes: { name } } })
    }
    try {
      const folder = await open.ensureWorkingCopy()
      const { name } = await openEntity.chooseTarget('lesson', folder, { name: before, saveAs })
      await this.insertions.allEnded()
      manager.flush()
      await rename(name)
      await open.save()
    } catch (error) {
      if (Object(error).errorCode === USER_CANCELLED) return Promise.reject({ errorCode: USER_CANCELLED })
      logService.error('LessonService -> saveLessonLocal', error)
      await rename(before)
      return Promise.reject(await showSaveError(error))
    }
  }

  /** One after the other, each onto the card at which it was asked for. */
  private async insert(file: LocalFile | undefined, use: Use, card = this.open?.manager.getActiveCards()[0]) {
    const { open } = this
    if (!file || !open) return undefined
    try {
      return await this.insertions.take(() => insertLocalFile(open, file, use, card))
    } catch (error) {
      logService.error('LessonService -> insert', error)
      // Whoever has left without saving has given it up.
      if (open.isReleased) return undefined
      await showInsertError(error, file)
      return undefined
    }
  }

  private readonly handleImageInsert = ({ filePath, windowId }: { filePath: string; windowId: string }): void => {
    if (windowId === host.windowId) void this.handleLocalDropFile({ filePath })
  }

  private readonly handleCurrentCardRequest = (): void => {
    this.open?.manager.flush()
    this.fetchCurrentCard()
  }

  private readonly handleRequestHasPollingCards = (): void =>
    host.windows.events.emit(EVENTS.POLLING_CARDS_ANSWER, Boolean(this.open?.manager.pollCards.length))

  private readonly updatePollCardWithSession = (state: SessionState | null): void => {
    this.open?.manager
      .updatePollCardWithSession(state)
      .catch((error) => logService.error('LessonService -> updatePollCardWithSession', error))
  }
}

export const lessonService = new LessonService()

/** A picture that was dragged out of another program's page lies in no file. */
async function pathOrPicture(file: File): Promise<LocalFile> {
  const path = await host.pathOfFile(file).catch(() => '')
  return path || { type: file.type, data: await toBase64(file) }
}
