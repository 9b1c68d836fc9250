import { debounce } from '#foundation/events/debounce.ts'
import { USER_CANCELLED } from '../../constants/BUILDER_COMMANDS.ts'
import { ASSESSMENT_PLAYER_ROUTE, BUILDER_ROUTES } from '../../constants/BUILDER_ROUTES.ts'
import { host } from '../../host.ts'
import { answerBuilderCommands, getCurrentEntityDetails } from '../../utils/builderPage.ts'
import { logService } from '../LogService.ts'
import { openEntity } from '../openEntity.ts'
import type { AssessmentDocument } from './AssessmentDocument.ts'
import { formatAssessmentForUpload } from './formatAssessmentForUpload.ts'
import { restoreAssessment } from './restoreAssessment.ts'

interface AssessmentStore {
  assessmentSchema: AssessmentDocument
}

/** The library with which the web application observes its stores. */
interface StoreLibrary {
  reaction<Value>(expression: () => Value, effect: (value: Value) => void): () => void
}

const autosavePause = 1000

/** Keeps the assessment that this page edits in its working copy, and saves it into a file. */
class AssessmentService {
  private assessmentStore: AssessmentStore | undefined
  private currentAssessmentContainerFolder: string | undefined
  private hasChanged = false
  private isSaving = false
  private pendingExit: { resolve: () => void; reject: (reason: unknown) => void } | undefined
  /** By the local addresses of its pictures. */
  private resourceIds: ReadonlyMap<string, string> = new Map()

  constructor() {
    for (const route of [BUILDER_ROUTES.ASSESSMENT_BUILDER_ROUTE, ASSESSMENT_PLAYER_ROUTE])
      answerBuilderCommands(route, { exit: () => this.exitWithDirtyCheck() })
  }

  isDirty(): boolean {
    return this.hasChanged
  }

  async getFullyLoadedAssessment(containerFolder: string): Promise<AssessmentDocument> {
    const [{ document, resources }, state] = await Promise.all([
      openEntity.readDocument('assessment', containerFolder),
      openEntity.getState('assessment', containerFolder),
    ])
    const assessment = restoreAssessment(document, new Map(resources.map(([id, { url }]) => [id, url])))
    this.resourceIds = new Map(resources.map(([id, { url }]) => [url, id]))
    this.currentAssessmentContainerFolder = containerFolder
    this.hasChanged = state?.dirty ?? false
    return { ...assessment, canUpload: Boolean(state?.fileName), accessingUser: signedInUser() }
  }

  /** From now on the assessment is written a moment after each change. */
  setStore(store: AssessmentStore, { reaction }: StoreLibrary): void {
    this.assessmentStore = store
    const save = debounce(() => {
      if (this.isSaving) return
      // Whoever delivers this assessment has to upload it anew.
      store.assessmentSchema.uploadStatus = {}
      this.saveAssessmentToExtractedFolder(store.assessmentSchema).catch((error) =>
        logService.error('AssessmentService -> autosave', error),
      )
    }, autosavePause)
    reaction(() => JSON.stringify({ ...store.assessmentSchema, uploadStatus: undefined }), save)
  }

  async saveAssessmentToExtractedFolder(assessment: AssessmentDocument): Promise<void> {
    this.hasChanged = true
    await openEntity.write('assessment', this.containerFolder, copyOf(assessment))
  }

  /** A dismissed dialog rejects; whatever fails later is the answer. */
  async saveAssessment(_: unknown, saveAs = false): Promise<unknown> {
    const assessment = this.currentAssessment
    const name = assessment.title || 'new-assessment'
    const target = await openEntity
      .chooseTarget('assessment', this.containerFolder, { name, saveAs })
      .catch((error) =>
        error.errorCode === USER_CANCELLED ? Promise.reject({ status: 'CANCELLED', filename: '' }) : { failure: error },
      )
    if ('failure' in target) return target.failure
    assessment.name = target.name
    assessment.uploadStatus = {}
    this.hasChanged = false
    this.isSaving = true
    try {
      const uploadForm = formatAssessmentForUpload(copyOf(assessment), this.resourceIds)
      await openEntity.save('assessment', this.containerFolder, copyOf(assessment), uploadForm)
      return { status: 'SUCCESS', filename: target.fileName }
    } catch (error) {
      this.hasChanged = true
      logService.error('AssessmentService -> saveAssessment', error)
      return error
    } finally {
      this.isSaving = false
    }
  }

  /** The page asks the teacher what becomes of unsaved changes, and ends the exit with one of the next two. */
  async exitWithDirtyCheck(): Promise<void> {
    const state = await openEntity.getState('assessment', this.containerFolder)
    if (!state) return
    if (!this.hasChanged && !state.dirty) return this.exitBuilder()
    // What an earlier session left behind stays for the next one, if this page has not even loaded it.
    if (!this.assessmentStore) return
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
    await openEntity.clearExtractedEntity('assessment', this.containerFolder)
    if (this.pendingExit) {
      this.pendingExit.resolve()
      this.pendingExit = undefined
    } else if (closeWindow) {
      host.send('web-app-close', { type: 'builder' })
    }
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

function copyOf(assessment: AssessmentDocument): AssessmentDocument {
  return JSON.parse(JSON.stringify(assessment))
}

/** Without the secrets of the sign-in. */
function signedInUser(): object | undefined {
  const user = host.windows.shared.get('user')
  if (typeof user !== 'object' || user === null) return undefined
  return Object.fromEntries(Object.entries(user).filter(([name]) => !/token/i.test(name)))
}
