/*
 * Uploads a CSV file of accounts, settles the school's questions about it, and reports how its
 * import job ended. A refused upload goes through askAboutList and is sent again with the answers.
 * An accepted one yields a job id, which is polled until the job fails or completes. Both endings
 * meet in end, which tells the listeners of the event and the callback given to the constructor.
 */
import { type ImportStatus, ImportUploader } from '#drive/uploads/ImportUploader.ts'
import { type FileItem, ResourceUploader } from '#drive/uploads/ResourceUploader.ts'
import type { Sending } from '#drive/uploads/sendFile.ts'
import { lang } from '#foundation/locale/lang.ts'
import { reasonOf } from '#foundation/notices/showRefusal.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { describeCounts } from '../jobs/jobTexts.ts'
import { TenantSetupService } from '../TenantSetupService.ts'
import { askAboutList } from './askAboutList.tsx'

type OnEnded = (summary: string, hasFailures: boolean) => void

/** Sends a file of accounts and follows its job like any import, but tells of it in the setup's own words. */
export class UserImporter extends ImportUploader {
  /** The day of a marketing list. */
  listedAt?: number
  private onEnded?: OnEnded

  constructor(operation: string, onEnded: OnEnded) {
    super({ importerType: 'csv', FILE_TYPES: ['.csv'], path: `/tenantSetup/${operation}`, type: 'CSV' })
    this.onEnded = onEnded
  }

  protected override get fields() {
    return { listedAt: this.listedAt?.toString() }
  }

  /** What is in doubt is told before any account is made, and the file goes out again with each answer. */
  protected override async transfer(sending: Sending): Promise<RestEnvelope> {
    try {
      // Calling this.transfer below, not super's, lets the next refusal ask its own question.
      // Answers add up: after leavesOut is "true" and renaming is "0,4", the third sending carries
      // both.
      return await super.transfer(sending)
    } catch (failure) {
      const answer = await askAboutList(failure, sending.file.name)
      // Without a question or an agreement the upload fails with the refusal it got.
      if (!answer) throw failure
      return this.transfer({ ...sending, fields: { ...sending.fields, ...answer } })
    }
  }

  override _handleUpload(item: FileItem, cancel: () => void): void {
    // Goes past ImportUploader's own handling to that of ResourceUploader, as the error handler
    // below does too.
    ResourceUploader.prototype._handleUpload.call(this, item, cancel)
  }

  override _handleUploadError(item: FileItem, reason?: string): void {
    ResourceUploader.prototype._handleUploadError.call(this, item, reason)
  }

  override _handleUploadSuccess(item: FileItem, { data: jobId }: RestEnvelope): void {
    // The upload is announced as still importing before polling starts, since at this point only
    // the job exists.
    this.trigger(this.EVENTS.RESOURCE_UPLOAD_SUCCESS, { item, srcItem: item, isImporting: true })
    this._beginStatusPolling(String(jobId), item.id)
  }

  override _onImportFail({ data }: { data: ImportStatus }): void {
    // Keys without a text drop out; if none is left, the default error text is used.
    const reasons = data.reasons?.flatMap(({ key }) => reasonOf(key) ?? []).join(' ')
    this.end(data, reasons || lang.security.errorCodes.default, 'failed')
  }

  override async _onImportComplete({ data }: { data: ImportStatus }): Promise<void> {
    const { statuses } = lang.config.jobView
    const isWhole = data.status === 'completed'
    // The job is read for its counts only. If that fails, the error is logged and the summary
    // falls back to the status text.
    const job = await TenantSetupService.getJob(data.resourceId).catch((error: unknown) =>
      ErrorLog.error('UserImporter -> getJob', error),
    )
    const status = isWhole ? statuses.completed : statuses.completed_with_errors
    this.end(data, job ? describeCounts(job) : status, isWhole ? 'done' : 'incomplete')
  }

  /** The job goes on, and is found among the results. */
  destroy(): void {
    // Only the callback is dropped; end still triggers its event.
    this.onEnded = undefined
  }

  private end(data: ImportStatus, summary: string, outcome: 'done' | 'incomplete' | 'failed'): void {
    const { importedMsg, failedToImportMsg } = lang.drive.uploader
    const status = outcome === 'failed' ? failedToImportMsg : importedMsg
    // The event's message is escaped for HTML, while the callback gets the plain summary and must
    // not put it into markup as it is.
    this.trigger(this.EVENTS.IMPORT_STATUS_MESSAGE, { data, message: escapeHtml(summary), status, outcome })
    this.onEnded?.(summary, outcome !== 'done')
  }
}
