import { encodeComponentTypes } from '#common/entities/encodeComponentTypes.ts'
import { hasOwnContent, type LessonCard, type LessonDocument } from '#common/entities/LessonDocument.ts'
import { Turns } from '#host/Turns.ts'
import type { LessonEditingController } from '#lesson/editing/LessonEditingController.ts'
import { host } from '../../host.ts'
import { openEntity } from '../openEntity.ts'

/** The web application's controller of the lesson that its page edits. */
export type LessonManager = Pick<
  LessonEditingController,
  | 'lesson'
  | 'changedAt'
  | 'draft'
  | 'flush'
  | 'getActiveCards'
  | 'getCurrentCard'
  | 'handleCardEvent'
  | 'handleComponentEvent'
  | 'handleLessonEvent'
  | 'keptLesson'
  | 'pollCards'
  | 'reportFinished'
  | 'resetAsWhiteboard'
  | 'startAsPollResults'
  | 'updatePollCardWithSession'
>

/** The lesson that this page shows, and its working copy. */
export class OpenLesson {
  readonly manager: LessonManager
  /** The plain whiteboard, which belongs to no file and gets its working copy when it first needs one. */
  readonly isWhiteboard: boolean
  readonly containerFolder: string
  /** The working copy is newer than the lesson's file. */
  isDirty = false
  /** The page has let go of the lesson: nothing is written any more. */
  isReleased = false
  private hasWorkingCopy: boolean
  /** The manager's `changedAt` at the last write. */
  private written: number | undefined
  /** The same of what the lesson's file got from this page. */
  private saved: number | undefined
  /** The last write, until it has ended. */
  private underWay: Promise<void> | undefined
  /** As it was last told to main, where an earlier page may have left one. */
  private keptDraft: string | undefined = 'unknown'
  private readonly turns = new Turns()

  constructor(manager: LessonManager, isWhiteboard: boolean) {
    this.manager = manager
    this.isWhiteboard = isWhiteboard
    this.containerFolder = manager.lesson.lessonContainerFolder ?? manager.lesson.id
    this.hasWorkingCopy = !isWhiteboard
    this.written = manager.changedAt
  }

  get hasUnwrittenChanges(): boolean {
    return this.manager.changedAt !== this.written && (this.hasWorkingCopy || hasOwnContent(this.manager.lesson))
  }

  /** Whether anything has changed since the last save began. */
  get hasChangedSinceSave(): boolean {
    return this.manager.changedAt !== this.saved
  }

  /** What the list of working copies knows; nothing when there is none. */
  async readState() {
    const state = await openEntity.getState('lesson', this.containerFolder)
    this.isDirty ||= state?.dirty === true
    return state
  }

  /** Resolves with the container folder once files can be put there. */
  async ensureWorkingCopy(): Promise<string> {
    await this.turns.take(async () => {
      if (!this.hasWorkingCopy && !(await this.readState()))
        await openEntity.generateExtractedLesson(editingForm(this.manager.keptLesson))
      this.hasWorkingCopy = true
    })
    return this.containerFolder
  }

  /** Whoever leaves afterwards finds everything in the working copy, also what another call is just writing. */
  async writeChanges(): Promise<void> {
    if (this.hasUnwrittenChanges && !this.isReleased) await this.write()
    else await this.underWay
  }

  /** What is written in an open form is no change to the lesson yet, but a crash would take it along. */
  async keepDraft(): Promise<void> {
    const { draft } = this.manager
    const text = JSON.stringify(draft)
    if (text === this.keptDraft || this.isWhiteboard || this.isReleased) return
    this.keptDraft = text
    await openEntity.keepDraft('lesson', this.containerFolder, draft)
  }

  /** With a working copy the lesson is on its way before the call returns, as a page that closes needs it. */
  async write(lesson?: object): Promise<void> {
    if (!this.hasWorkingCopy) await this.ensureWorkingCopy()
    await this.writing(() =>
      openEntity.write('lesson', this.containerFolder, editingForm(lesson ?? this.manager.keptLesson)),
    )
  }

  /** A long lesson on its way twice would take all the memory that main has. */
  get isBeingWritten(): boolean {
    return this.underWay !== undefined
  }

  /** Into the file that was chosen for it. */
  async save(): Promise<void> {
    await this.underWay?.catch(() => {})
    const { keptLesson, changedAt } = this.manager
    await this.writing(() => openEntity.save('lesson', this.containerFolder, editingForm(keptLesson)))
    this.saved = changedAt
    this.isDirty = false
    await this.readState()
  }

  /** Lets go of the lesson once `last` is done; when that fails, the lesson stays open. */
  async release(last: () => Promise<unknown>): Promise<void> {
    this.isReleased = true
    try {
      await this.turns.allEnded()
      await last()
    } catch (error) {
      this.isReleased = false
      throw error
    }
  }

  private async writing(work: () => Promise<void>): Promise<void> {
    const before = this.written
    this.written = this.manager.changedAt
    this.isDirty = true
    host.send('work-storing', true)
    const underWay = work()
    this.underWay = underWay
    try {
      await underWay
    } catch (error) {
      this.written = before
      throw error
    } finally {
      if (this.underWay === underWay) {
        this.underWay = undefined
        host.send('work-storing', false)
      }
    }
  }
}

const editingForm = (lesson: object) => {
  const { cards, ...rest } = lesson as LessonDocument
  return encodeComponentTypes({ ...rest, cards: cards?.map(withOwnComponents) })
}

/** Only their types become others. A whole copy of a morning's writing would hold up the pen each time. */
function withOwnComponents(card: LessonCard): LessonCard {
  const { components, tracks } = card
  return {
    ...card,
    ...(components && { components: components.map((component) => ({ ...component })) }),
    ...(tracks && { tracks: tracks.map(withOwnComponents) }),
  }
}
