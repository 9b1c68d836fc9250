import { NO_FILE_SELECTED } from '#assessment/model/NO_FILE_SELECTED.ts'
import { type AssessmentDocument, type Passage, plainCopy, sectionsOf } from '#common/entities/AssessmentDocument.ts'
import { formatAssessmentForUpload } from '#common/entities/formatAssessmentForUpload.ts'
import { logService } from '#common/LogService.ts'
import { USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { ASSESSMENT_PLAYER_ROUTE, BUILDER_ROUTES } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { showWindow } from '#common/shell/windowUtils.ts'
import { oneRun } from '#foundation/events/oneRun.ts'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { answerBuilderCommands, getCurrentEntityDetails, isBuilderOfType } from '../../utils/builderPage.ts'
import { SessionWindow } from '../../windows/session/SessionWindow.ts'
import { analyticsService } from '../analyticsService.ts'
import { createUnaskedWriter } from '../createUnaskedWriter.ts'
import { showSaveError } from '../lesson/lessonDialogs.ts'
import { openEntity } from '../openEntity.ts'
import { uploadEntity, waitForJob } from '../uploadEntity.ts'
import { fetchPassage, getSaveHandlerForURL } from './getSaveHandlerForURL.ts'
import { restoreAssessment } from './restoreAssessment.ts'

interface AssessmentStore {
  assessmentSchema: AssessmentDocument
}

/** The library with which the web application observes its stores. */
interface StoreLibrary {
  reaction<Value>(expression: () => Value, effect: () => void, options: { delay: number }): () => void
  runInAction<Result>(change: () => Result): Result
}

type ReadDraft = () => AssessmentDocument | undefined

const autosavePause = 1000
/** Looking for changes reads the whole assessment, which is too much for every keystroke. */
const lookingPause = 200

/** Keeps the assessment that this page edits in its working copy, and saves it into a file. */
class AssessmentService {
  private assessmentStore: AssessmentStore | undefined
  private currentAssessmentContainerFolder: string | undefined
  private hasChanged = false
  private isSaving = false
  private pendingExit: { resolve: () => void; reject: (reason: unknown) => void } | undefined
  /** By the local addresses of its pictures. */
  private resourceIds = new Map<string, string>()
  private library: StoreLibrary | undefined
  private readDraft: ReadDraft = () => undefined
  private loading: Promise<AssessmentDocument> | undefined
  /** The content that the working copy holds. */
  private written = ''
  private hasLeft = false
  /** A second Ctrl+S must not open a second dialog. */
  private readonly saveOnce = oneRun((saveAs: boolean) => this.saveIntoFile(saveAs))
  private readonly writeUnasked = createUnaskedWriter('assessment')

  constructor() {
    for (const route of [BUILDER_ROUTES.ASSESSMENT_BUILDER_ROUTE, ASSESSMENT_PLAYER_ROUTE])
      answerBuilderCommands(route, { exit: () => this.exitWithDirtyCheck() })
  }

  isDirty(): boolean {
    return this.hasChanged || this.hasUnwrittenChanges
  }

  async getFullyLoadedAssessment(containerFolder: string): Promise<AssessmentDocument> {
    this.loading = this.load(containerFolder)
    return plainCopy(await this.loading)
  }

  async getFullyLoadedActivity(_assessmentId: unknown, id: string): Promise<object> {
    for (const section of sectionsOf(await this.whenLoaded())) {
      const question = section.activities?.find((one) => one.id === id)
      if (question) return { ...plainCopy(question), assessmentSectionId: section.id }
    }
    return {}
  }

  async getPassages(): Promise<{ data: Passage[] }> {
    return { data: plainCopy((await this.whenLoaded()).passages ?? []) }
  }

  /**
   * From now on the assessment is written within a second of each change, and so are the fields of `readDraft`: a passage
   * that is being written is no change yet, but a crash would take it along.
   */
  setStore(store: AssessmentStore, library: StoreLibrary, readDraft: ReadDraft = () => undefined): void {
    this.assessmentStore = store
    this.library = library
    this.readDraft = readDraft
    this.written = contentOf(store.assessmentSchema)
    let isDue = false
    // Also while the teacher types on and on.
    const save = () => {
      if (isDue) return
      isDue = true
      setTimeout(() => {
        isDue = false
        if (this.isSaving) save()
        else void this.writeUnasked(() => this.writeNow()).then((isWritten) => isWritten || save())
      }, autosavePause - lookingPause)
    }
    library.reaction(() => contentOf(store.assessmentSchema), save, { delay: lookingPause })
    library.reaction(
      () => JSON.stringify(readDraft()),
      () => this.keepDraft(),
      { delay: autosavePause },
    )
  }

  /** What has been written since, as by an upload, keeps its upload status. */
  async writeNow(): Promise<void> {
    if (!this.hasUnwrittenChanges || this.hasLeft) return
    this.change({ uploadStatus: {} })
    await this.saveAssessmentToExtractedFolder(this.currentAssessment)
  }

  /** Answers one of the builder's requests as a school would, and saves. */
  async handleUpdate(path: string, data?: unknown): Promise<unknown> {
    const handler = getSaveHandlerForURL(path)
    const assessment = this.currentAssessment
    // While the builder holds it, it has all its ids.
    const answer = this.library?.runInAction(() => handler(plainCopy(data) as never, assessment as never, path))
    if (handler === fetchPassage) return answer
    this.change({ uploadStatus: {} })
    await this.saveAssessmentToExtractedFolder(assessment)
    return answer
  }

  async saveAssessmentToExtractedFolder(assessment: AssessmentDocument): Promise<void> {
    this.hasChanged = true
    const before = this.written
    this.written = contentOf(assessment)
    try {
      await openEntity.write('assessment', this.containerFolder, plainCopy(assessment))
    } catch (error) {
      this.written = before
      throw error
    }
  }

  /** A dismissed dialog rejects. A failure has been shown when it is the answer. */
  saveAssessment(_?: unknown, saveAs = false): Promise<unknown> {
    return this.saveOnce(saveAs)
  }

  private async saveIntoFile(saveAs: boolean): Promise<unknown> {
    const assessment = this.currentAssessment
    const name = assessment.title || 'new-assessment'
    const target = await openEntity
      .chooseTarget('assessment', this.containerFolder, { name, saveAs })
      .catch((error) => (error.errorCode === USER_CANCELLED ? Promise.reject(CANCELLED) : tellOfFailure(error)))
    if ('status' in target) return target
    const isUntitled = [undefined, '', i18n.components.panels.Apps.newAssessmentTitle].includes(assessment.title)
    this.change({ name: target.name, ...(isUntitled && { title: target.name }), uploadStatus: {} })
    this.hasChanged = false
    this.written = contentOf(assessment)
    this.isSaving = true
    try {
      const uploadForm = formatAssessmentForUpload(plainCopy(assessment), this.resourceIds)
      await openEntity.save('assessment', this.containerFolder, plainCopy(assessment), uploadForm)
      this.change({ canUpload: true })
      return { status: 'SUCCESS', filename: target.fileName }
    } catch (error) {
      this.hasChanged = true
      return tellOfFailure(error)
    } finally {
      this.isSaving = false
    }
  }

  /** Saves into the file and sends that to the school. Without `isUploadForm` it only writes the working copy. */
  async uploadAssessment(_?: unknown, isUploadForm = true, forDelivery = false): Promise<AssessmentDocument> {
    const assessment = this.currentAssessment
    if (!isUploadForm) {
      await this.saveAssessmentToExtractedFolder(assessment)
      return assessment
    }
    if (this.isDirty() || !assessment.canUpload) {
      const saved = await this.saveAssessment()
      if (Object(saved).status !== 'SUCCESS') throw saved
    }
    analyticsService.capture(EVENT_TYPES.ASSESSMENT_UPLOADED)
    const jobId = await uploadEntity<string>('assessment', this.containerFolder, forDelivery)
    const status = await this.pollForUploadStatus(jobId, forDelivery ? 'DELIVERY' : 'DRIVE')
    this.change(status)
    await openEntity.writeDocument('assessment', this.containerFolder, plainCopy(assessment))
    return assessment
  }

  async pollForUploadStatus(jobId: string, uploadType: 'DRIVE' | 'DELIVERY') {
    const { objectId } = await waitForJob(jobId)
    return { uploadStatus: { objectId, userId: signedInUser()?.userId, uploadType } }
  }

  deliverAssessment(): void {
    analyticsService.capture(EVENT_TYPES.ASSESSMENT_DELIVERED)
    host.send('entity-open', { isOnline: false, type: 'play-assessment', containerFolder: this.containerFolder })
  }

  previewWillStart(isStarting: boolean): void {
    if (isStarting) analyticsService.capture(EVENT_TYPES.OPEN_ASSESSMENT_PREVIEW)
  }

  startAssessment(objectId: string, settings: { assessmentDeliveryOptions: unknown }): Promise<unknown> {
    return SessionWindow.startAssessment(objectId, settings)
  }

  pauseAssessment(): Promise<unknown> {
    return SessionWindow.pauseActivity()
  }

  resumeAssessment(): Promise<unknown> {
    return SessionWindow.resumeActivity()
  }

  stopAssessment(): Promise<unknown> {
    return SessionWindow.stopActivity()
  }

  /** Of the session's last assessment. */
  showResults(): void {
    SessionWindow.show()
  }

  /** The print window reads the working copy. */
  async printAssessment({ path, printOption }: { path: string; printOption: string }): Promise<void> {
    if (this.hasUnwrittenChanges) await this.saveAssessmentToExtractedFolder(this.currentAssessment)
    host.send('assessment-print', { hash: `!/${path}/${this.containerFolder}/${printOption}/true` })
  }

  /** Without the data address of a dropped picture the teacher is asked for a file. */
  async getAttachment(dropped?: string): Promise<{ url: string; index: number }> {
    const picture = await openEntity.attachPicture('assessment', this.containerFolder, dropped)
    if (!picture) return Promise.reject(NO_FILE_SELECTED)
    this.resourceIds.set(picture.url, picture.id)
    return { url: picture.url, index: picture.index }
  }

  /** The page asks the teacher what becomes of unsaved changes, and ends the exit with one of the next two. */
  async exitWithDirtyCheck(): Promise<void> {
    await this.saveOnce.running?.catch(() => {})
    const state = await openEntity.getState('assessment', this.containerFolder)
    if (!state) return
    if (!this.isDirty() && !state.dirty && !this.readDraft()) return this.exitBuilder()
    // What an earlier session left behind stays for the next one, if this page has not even loaded it.
    if (!this.assessmentStore) return
    showWindow(host.windowId)
    return new Promise((resolve, reject) => {
      this.pendingExit = { resolve, reject }
      postMessage('ovd-exit-builder', '*')
    })
  }

  cancelAssessmentExit(): void {
    this.pendingExit?.reject(USER_CANCELLED)
    this.pendingExit = undefined
  }

  async exitBuilder(closeWindow = false): Promise<void> {
    // Whoever has just pressed Save may go once the file has everything. A failure has been shown, and the work stays.
    const saved = await this.saveOnce.running?.catch(() => CANCELLED)
    if (saved === CANCELLED) return this.cancelAssessmentExit()
    this.hasLeft = true
    // A page that couldn't show what an earlier session left behind leaves it for the next one.
    const isUnseen = !this.assessmentStore && (await openEntity.getState('assessment', this.containerFolder))?.dirty
    if (!isUnseen) await openEntity.clearExtractedEntity('assessment', this.containerFolder)
    if (this.pendingExit) {
      this.pendingExit.resolve()
      this.pendingExit = undefined
    } else if (closeWindow) {
      host.send('web-app-close', { type: 'builder' })
    }
  }

  private keepDraft(): void {
    if (this.hasLeft) return
    openEntity
      .keepDraft('assessment', this.containerFolder, plainCopy(this.readDraft()))
      .catch((error) => logService.warn('AssessmentService -> keepDraft', error))
  }

  private async load(containerFolder: string): Promise<AssessmentDocument> {
    // A builder that begins may take the place of a crashed one.
    const isBeginning = !this.assessmentStore && isBuilderOfType(BUILDER_ROUTES.ASSESSMENT_BUILDER_ROUTE)
    if (isBeginning) await openEntity.recoverDraft('assessment', containerFolder)
    const [{ document, resources }, state] = await Promise.all([
      openEntity.readDocument('assessment', containerFolder),
      openEntity.getState('assessment', containerFolder),
    ])
    const assessment = restoreAssessment(document, new Map(resources.map(([id, { url }]) => [id, url])))
    this.resourceIds = new Map(resources.map(([id, { url }]) => [url, id]))
    this.currentAssessmentContainerFolder = containerFolder
    this.hasChanged = state?.dirty ?? false
    this.hasLeft = false
    return { ...assessment, canUpload: Boolean(state?.fileName), accessingUser: signedInUser() }
  }

  /** The builder's assessment; on pages that only show one, what was loaded. */
  private async whenLoaded(): Promise<AssessmentDocument> {
    const loaded = await this.loading
    return this.assessmentStore?.assessmentSchema ?? loaded ?? {}
  }

  private change(fields: AssessmentDocument): void {
    this.library?.runInAction(() => Object.assign(this.currentAssessment, fields))
  }

  private get hasUnwrittenChanges(): boolean {
    return this.assessmentStore !== undefined && contentOf(this.currentAssessment) !== this.written
  }

  private get currentAssessment(): AssessmentDocument {
    if (!this.assessmentStore) throw new Error('No assessment is open')
    return this.assessmentStore.assessmentSchema
  }

  private get containerFolder(): string {
    return this.currentAssessmentContainerFolder ?? getCurrentEntityDetails()?.entityId ?? ''
  }
}

export const assessmentService = new AssessmentService()

/** The page says nothing more about it. */
const CANCELLED = { status: 'CANCELLED', filename: '' } as const

async function tellOfFailure(error: unknown): Promise<typeof CANCELLED> {
  logService.error('AssessmentService -> saveAssessment', error)
  await showSaveError(error, { title: i18n.components.panels.Apps.assessmentSaveErrorTitle })
  return CANCELLED
}

/** All that a teacher can change. */
function contentOf(assessment: AssessmentDocument): string {
  return JSON.stringify({ ...assessment, uploadStatus: undefined, canUpload: undefined })
}

/** Without the secrets of the sign-in. */
function signedInUser(): { userId?: string } | undefined {
  const user = host.windows.shared.get('user')
  if (typeof user !== 'object' || user === null) return undefined
  return Object.fromEntries(Object.entries(user).filter(([name]) => !/token/i.test(name)))
}
