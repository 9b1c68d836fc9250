/*
 * Holds the state of a Google Classroom import and takes it through its steps: connect, load the
 * summary, import. Two statuses, one for the connection and one for the import, together with two
 * counts are the whole state; lines, label and permission to import are derived from them. A step
 * that fails sets its status and does not throw, so a view only has to observe the store. The
 * counts must be loaded before importAll, which words its success message by them.
 */
import { makeAutoObservable } from 'mobx'
import { showSuccess } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { GOOGLE_REFUSALS } from '#tenant-server/contract/classes.ts'
import { ClassService } from '../../services/ClassService.ts'
import { whenJobComplete } from '../../services/whenJobComplete.ts'

/**
 * A function, so that the texts are read at the time of use and not when the module loads.
 */
const texts = () => lang.class.teacher.importGoogleClassroom.import

/** Connecting a Google account, what there is to import from it, and the import. */
export class GoogleImport {
  connectionStatus: 'NONE' | 'CONNECTING' | 'CONNECTED' | 'FAILED' = 'NONE'
  importStatus: 'LOADING' | 'LOADED' | 'IMPORTING' | 'IMPORTED' | 'FAILED' | undefined = undefined
  newClassCount = 0
  /** Imported before, and still active. */
  syncClassCount = 0

  constructor() {
    // autoBind lets methods such as connect be passed as bare click handlers without losing their
    // instance.
    makeAutoObservable(this, {}, { autoBind: true })
  }

  get classCount(): number {
    return this.newClassCount + this.syncClassCount
  }

  get countLines(): string[] {
    // No counts are shown until they are known, nor after a failure, even though the old numbers
    // are still held.
    if (!this.importStatus || this.importStatus === 'LOADING' || this.importStatus === 'FAILED') return []
    const line = (key: 'importClassCount' | 'syncClassCount', count: number) =>
      count === 1 ? texts()[`${key}One`] : stringFormat(texts()[key], count)
    // With nothing to do there is still one line, for zero new classes. With only classes to sync,
    // the line for new ones is left out.
    return [
      ...(this.newClassCount > 0 || this.classCount === 0 ? [line('importClassCount', this.newClassCount)] : []),
      ...(this.syncClassCount > 0 ? [line('syncClassCount', this.syncClassCount)] : []),
    ]
  }

  /** None when there is nothing to do. */
  get buttonLabel(): string | undefined {
    if (this.importStatus === 'IMPORTED') return texts().importBtnDone
    if (this.classCount === 0) return undefined
    // The wording follows what there is: sync only, both, or new only. The first name of each pair
    // is for rest, the second for a running import.
    const [resting, running] =
      this.newClassCount === 0
        ? (['syncBtn', 'syncingBtn'] as const)
        : this.syncClassCount > 0
          ? (['importSyncBtn', 'importingSyncingBtn'] as const)
          : (['importBtn', 'importingBtn'] as const)
    const key = this.importStatus === 'IMPORTING' ? running : resting
    // The singular depends on the total: one new and one to sync make two, so the combined label
    // is never singular here.
    return texts()[this.classCount === 1 ? (`${key}One` as const) : key]
  }

  get canImport(): boolean {
    // FAILED is included so that a failed import can be repeated with the counts already loaded.
    return this.importStatus === 'LOADED' || this.importStatus === 'FAILED'
  }

  async connect(): Promise<void> {
    // Ignores a second click while the first is still connecting; after a failure, connecting may
    // be tried again.
    if (this.connectionStatus === 'CONNECTING') return
    this.connectionStatus = 'CONNECTING'
    try {
      await UserSessionService.googleClassroomConnect()
    } catch {
      // Clearing importStatus marks this as a failure to connect, as opposed to a failed summary,
      // which sets both statuses to FAILED.
      return this.update({ connectionStatus: 'FAILED', importStatus: undefined })
    }
    await this.updateClassSummary()
  }

  async updateClassSummary(): Promise<void> {
    this.update({ connectionStatus: 'CONNECTED', importStatus: 'LOADING' })
    try {
      const summary = await ClassService.getGoogleClassroomSummary()
      // Classes imported earlier but no longer active are not synced: with 3 imported and 1 of
      // them ended, 2 remain.
      const syncClassCount = summary.importedIntoOv - summary.importedGoogleClassesNotActive
      this.update({ importStatus: 'LOADED', newClassCount: summary.newGoogleClassesNotImported, syncClassCount })
    } catch (failure) {
      showRefusal(failure, texts().summaryErrorMsg, {
        [GOOGLE_REFUSALS.apiOff]: texts().classroomAPIErrorMsg,
        [GOOGLE_REFUSALS.notAUser]: texts().notClassroomUserMsg,
      })
      this.update({ connectionStatus: 'FAILED', importStatus: 'FAILED' })
    }
  }

  /** Tells the user how it has gone, and the caller whether it has worked. */
  async importAll(): Promise<boolean> {
    const { importCompleteMsg, importNewSuccessMsg, syncCompleteMsg, importExistingSuccessMsg, ...errors } = texts()
    this.importStatus = 'IMPORTING'
    try {
      // The first await starts the import and the second waits for its job to complete, so
      // IMPORTED means finished and not merely accepted.
      await whenJobComplete(await ClassService.importGoogleClassrooms())
    } catch (failure) {
      showRefusal(failure, errors.importErrorMsg, {
        [GOOGLE_REFUSALS.notImported]: errors.importIDErrorMsg,
        [GOOGLE_REFUSALS.noneActive]: errors.importDeletedErrorMsg,
        [GOOGLE_REFUSALS.apiOff]: errors.classroomAPIErrorMsg,
      })
      // The connection status stays CONNECTED, so the import button remains for another try.
      this.update({ importStatus: 'FAILED' })
      return false
    }
    this.update({ importStatus: 'IMPORTED' })
    // The counts are still those from before the import. With 2 new and 1 to sync, the message is
    // made of the two texts for new classes followed by the one for existing ones.
    const done = this.newClassCount > 0 ? `${importCompleteMsg} ${importNewSuccessMsg}` : syncCompleteMsg
    showSuccess(this.syncClassCount > 0 ? `${done} ${importExistingSuccessMsg}` : done)
    return true
  }

  /**
   * As a method of the store it runs as a MobX action, also when called after an await. Observers
   * therefore see the changes together and never one status without the other.
   */
  private update(changes: Partial<GoogleImport>): void {
    Object.assign(this, changes)
  }
}
