import { BUILDER_ROUTES } from '../../constants/BUILDER_ROUTES.ts'
import { WINDOW_ID } from '../../constants/windowId.ts'
import { host } from '../../host.ts'
import { answerBuilderCommands, getCurrentEntityDetails, settleChanges } from '../../utils/builderPage.ts'
import { dialogs } from '../dialogs.ts'
import { i18n } from '../i18n.ts'
import { logService } from '../LogService.ts'
import { openEntity } from '../openEntity.ts'
import { encodeComponentTypes } from './encodeComponentTypes.ts'
import { formatLessonForUpload } from './formatLessonForUpload.ts'
import type { LessonDocument } from './LessonDocument.ts'

/** The web application's controller of the lesson that its page edits. */
export interface LessonManager {
  lesson: LessonDocument
  undo: Array<{ timestamp: number }>
  redo: Array<{ timestamp: number }>
  getActiveCards(): object[]
}

/** Keeps the lesson that this page edits in its working copy, and saves it into a file. */
class LessonService {
  private lessonManager: LessonManager | undefined
  private lastSaveTime: number | undefined

  constructor() {
    answerBuilderCommands(BUILDER_ROUTES.LESSON_BUILDER_ROUTE, {
      exit: () => this.exitWithDirtyCheck(),
      activeCards: () => this.lessonManager?.getActiveCards(),
      containerFolder: () => this.containerFolder,
    })
  }

  setLessonManager(manager: LessonManager): void {
    this.lessonManager = manager
  }

  /** The lesson of a working copy, with all ids and with local addresses for its files. */
  async getFullyLoadedLesson(containerFolder: string): Promise<LessonDocument> {
    const { document } = await openEntity.readDocument('lesson', containerFolder)
    return document as LessonDocument
  }

  /** Writes the lesson into its working copy when it was edited since the last time. */
  async onCardSelect(lesson: LessonDocument): Promise<void> {
    if (!this.lessonManager || !this.hasUnwrittenEdits()) return
    await this.saveLesson(lesson)
  }

  async saveLesson(lesson: LessonDocument): Promise<LessonDocument> {
    const { lessonContainerFolder } = lesson
    if (!lessonContainerFolder) return Promise.reject()
    this.lastSaveTime = Date.now()
    await openEntity.write('lesson', lessonContainerFolder, editingForm(lesson))
    return lesson
  }

  /** Saves into the lesson's file. The teacher chooses one for a new lesson, and whenever it is saved as another. */
  async saveLessonLocal(saveAs = false): Promise<void> {
    const lesson = this.lessonManager?.lesson
    if (!lesson?.lessonContainerFolder) return Promise.reject()
    const { lessonContainerFolder } = lesson
    try {
      const { name } = await openEntity.chooseTarget('lesson', lessonContainerFolder, { name: lesson.name, saveAs })
      lesson.name = name
      this.lastSaveTime = Date.now()
      await openEntity.save('lesson', lessonContainerFolder, editingForm(lesson), uploadForm(lesson))
    } catch (error) {
      const { errorCode } = error as { errorCode?: string }
      if (errorCode === 'USER_CANCELLED') return Promise.reject({ errorCode })
      logService.error('LessonService -> saveLessonLocal', error)
      return Promise.reject(await showSaveError(errorCode))
    }
  }

  /** Leaves the builder for good, after the question for unsaved changes. */
  async exitBuilder(): Promise<void> {
    await this.exitWithDirtyCheck()
    host.send('web-app-close', { type: 'builder' })
  }

  /** Lets go of the lesson and removes its working copy. Rejects with the reason when the teacher stays. */
  async exitWithDirtyCheck(): Promise<void> {
    const { containerFolder } = this
    if (!containerFolder) return
    const state = await openEntity.getState('lesson', containerFolder)
    if (!state) return
    // What an earlier session left behind stays for the next one, if this page has not even loaded it.
    if (!this.lessonManager && state.dirty) return
    if (state.dirty || this.hasUnwrittenEdits())
      await settleChanges(state.fileName !== '', (saveAs) => this.saveLessonLocal(saveAs))
    await openEntity.clearExtractedEntity('lesson', containerFolder)
  }

  async handleLessonLoadError(error: unknown): Promise<void> {
    logService.error('LessonService -> handleLessonLoadError', error)
    const texts = i18n.components.panels.Apps
    await dialogs.message({
      parent: WINDOW_ID.BUILDER,
      title: texts.lessonLoadErrorTitle,
      message: texts.lessonLoadErrorMessage,
      buttons: [texts.lessonLoadErrorOK],
    })
    host.send('web-app-close', { type: 'builder' })
  }

  private get containerFolder(): string | undefined {
    return this.lessonManager?.lesson.lessonContainerFolder ?? getCurrentEntityDetails()?.entityId
  }

  private hasUnwrittenEdits(): boolean {
    const { undo = [], redo = [] } = this.lessonManager ?? {}
    return [...undo, ...redo].some(({ timestamp }) => timestamp > (this.lastSaveTime ?? 0))
  }
}

export const lessonService = new LessonService()

function copyOf(lesson: LessonDocument): LessonDocument {
  return JSON.parse(JSON.stringify(lesson))
}

const editingForm = (lesson: LessonDocument) => encodeComponentTypes(copyOf(lesson))
const uploadForm = (lesson: LessonDocument) => encodeComponentTypes(formatLessonForUpload(copyOf(lesson)))

function showSaveError(errorCode?: string): Promise<number> {
  const texts = i18n.components.panels.Apps
  return dialogs.message({
    parent: WINDOW_ID.BUILDER,
    title: texts.lessonSaveErrorTitle,
    message: errorCode === 'NO_WRITE_ACCESS' ? texts.lessonSaveWriteAccessErrorMessage : texts.lessonSaveErrorMessage,
    buttons: [texts.lessonSaveErrorOK],
  })
}
