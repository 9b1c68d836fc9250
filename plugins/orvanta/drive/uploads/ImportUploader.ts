import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { clearNotices, type Notice, showNotice } from '#foundation/notices/showNotice.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { errorKeysOf, post, postForEnvelope } from '#foundation/rest/post.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { IMPORT_HELP_PATH } from '#tenant-server/contract/imports.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { RawResource } from '../services/DriveResource.ts'
import type { Importer } from './IMPORTERS.ts'
import { type FileItem, ResourceUploader, type UploaderSettings } from './ResourceUploader.ts'
import { type Reason, reasonText } from './reasonText.ts'
import { runningImports } from './runningImports.ts'

const POLL_INTERVAL = 1000
const CONTINUED_RETRY_AFTER = 30_000
/** A school's wireless network drops a request now and then: only this many in a row are told. */
const UNTOLD_FAILURES = 3
const LONGEST_INTERVAL = 30_000
const MOST_REASONS = 20

export interface ImportStatus {
  status: string
  /** The job. */
  resourceId: string
  /** The file's row in the window. */
  sourceId: string
  reasons?: Reason[]
  /** What has come into the folder: after a failure, the file as it is. */
  item?: RawResource
}

type Payload = { data: ImportStatus }

/** Sends files that the server turns into something else, and follows each job to its end. */
export class ImportUploader extends ResourceUploader {
  /** By job. */
  readonly uploads = new Map<string, FileItem>()
  /** Whether outcomes are told by notices too, as when nothing else shows them. */
  toaster = (): boolean => false
  /** One retry is announced, of whichever job. */
  retried = false
  private readonly importer: Importer
  private readonly questionType?: string
  private readonly polls = new Map<string, ReturnType<typeof setTimeout>>()
  private readonly retryTimers = new Map<string, ReturnType<typeof setTimeout>>()

  constructor(importer: Importer, settings: UploaderSettings & { questionType?: string } = {}) {
    super(settings)
    this.importer = importer
    this.questionType = settings.questionType
    this.bind(this.EVENTS.IMPORT_STATUS_CHECKED, (status: ImportStatus) => this._handleImportStatus(status))
    this.bind(this.EVENTS.IMPORT_STATUS_RETRY, (payload: Payload) => this._onImportRetry(payload))
    this.bind(this.EVENTS.IMPORT_STATUS_FAILED, (payload: Payload) => this._onImportFail(payload))
    this.bind(this.EVENTS.IMPORT_STATUS_COMPLETED, (payload: Payload) => this._onImportComplete(payload))
  }

  override get FILE_TYPES(): string[] {
    return this.importer.FILE_TYPES
  }

  /** Learners have only the common one, which the school would tell them once all has been sent. */
  protected override get limit(): number {
    return (UserStore.isStaff() && this.importer.limit) || super.limit
  }

  protected override get path(): string {
    return this.importer.path
  }

  protected override get fields(): Record<string, string | undefined> {
    const { folderField = 'categoryObjectId' } = this.importer
    return { [folderField]: this.folderId, questionType: this.questionType }
  }

  /** Its own, and the common ones where it has none. */
  private get texts() {
    const { uploader } = lang.drive
    return { ...uploader, ...uploader[this.importer.importerType] }
  }

  /** Makes a lesson from a file that lies in the drive. `sourceId` names its row in the window. */
  async convert({ id: entryId, name }: { id: string; name: string }, sourceId: string): Promise<void> {
    try {
      this.followJob(await post<string>('/import/convert', { id: entryId }), sourceId, name)
    } catch (failure) {
      this.fail({ resourceId: '', sourceId }, failure)
    }
  }

  override _handleUpload(item: FileItem, cancel: () => void): void {
    item.message = stringFormat(this.texts.interstitial, helpLink(this.texts.importSupportCommunity))
    super._handleUpload(item, cancel)
  }

  override _handleUploadError(item: FileItem, reason = ''): void {
    const failed = stringFormat(this.texts.uploadFailed, helpLink(this.texts.supportTeam))
    super._handleUploadError(item, `${reason} ${failed}`.trim())
  }

  override _handleUploadSuccess(item: FileItem, answer: RestEnvelope & Pick<ImportStatus, 'item'>): void {
    const jobId = answer.item ? item.id : String(answer.data)
    this.uploads.set(jobId, item)
    item.message = withName(this.texts.creating, stemOf(item), helpLink(this.texts.supportCommunity))
    const payload = { item, srcItem: item, type: this.importer.type, isImporting: true }
    this.trigger(this.EVENTS.RESOURCE_UPLOAD_SUCCESS, payload)
    if (answer.item)
      this._handleImportStatus({ status: 'completed', resourceId: jobId, sourceId: item.id, item: answer.item })
    else this.followJob(jobId, item.id, item.name)
  }

  /** Takes up a job that was started before the page was loaded again. */
  resume(jobId: string, item: FileItem, isUpload: boolean): void {
    if (isUpload) this.uploads.set(jobId, item)
    this._beginStatusPolling(jobId, item.id)
  }

  private followJob(jobId: string, sourceId: string, name: string): void {
    const { importerType } = this.importer
    runningImports.add({ jobId, importerType, name, isUpload: this.uploads.has(jobId) })
    this._beginStatusPolling(jobId, sourceId)
  }

  _beginStatusPolling(jobId: string, sourceId: string, failures = 0): void {
    this.polls.set(
      jobId,
      setTimeout(
        () => this._checkImportStatus(jobId, sourceId, failures),
        Math.min(POLL_INTERVAL * 2 ** Math.max(0, failures - UNTOLD_FAILURES), LONGEST_INTERVAL),
      ),
    )
  }

  _endStatusPolling(jobId: string): void {
    runningImports.remove(jobId)
    for (const timers of [this.polls, this.retryTimers]) {
      clearTimeout(timers.get(jobId))
      timers.delete(jobId)
    }
  }

  /** `failures` counts the requests that have failed in a row before this one. */
  async _checkImportStatus(resourceId: string, sourceId: string, failures = 0): Promise<void> {
    let answer: RestEnvelope<string> & Pick<ImportStatus, 'reasons' | 'item'>
    try {
      answer = await postForEnvelope<string>('/import/status', { id: resourceId })
    } catch (failure) {
      // It is somebody else's who was signed in here before.
      if (errorKeysOf(failure).includes(MESSAGE_KEYS.accessDenied)) return this.fail({ resourceId, sourceId }, failure)
      // The job goes on without its page, so nothing can be said of it until there is an answer.
      if (failures + 1 === UNTOLD_FAILURES) {
        const message = escapeHtml(reasonText({ key: 'error.import.status.unknown' }))
        this.tell({ data: { status: '', resourceId, sourceId }, message }, { type: 'warning' })
      }
      this._beginStatusPolling(resourceId, sourceId, failures + 1)
      return
    }
    const { data: status = '', reasons, item } = answer
    // An answer that ends the job stops this again.
    this._beginStatusPolling(resourceId, sourceId)
    this.trigger(this.EVENTS.IMPORT_STATUS_CHECKED, { status, resourceId, sourceId, reasons, item })
  }

  _handleImportStatus(data: ImportStatus): void {
    const status = data.status.toLowerCase()
    const hasFailed = status.includes('failed')
    if (hasFailed || status === 'completed' || status === 'completed_with_errors') {
      this._endStatusPolling(data.resourceId)
      this.trigger(hasFailed ? this.EVENTS.IMPORT_STATUS_FAILED : this.EVENTS.IMPORT_STATUS_COMPLETED, { data })
    } else if (status.includes('retry') && !this.retried) {
      this.retried = true
      this.trigger(this.EVENTS.IMPORT_STATUS_RETRY, { data })
    }
  }

  _onImportRetry({ data }: Payload, isContinued = false): void {
    const { importRetrying, importRetryingCont, supportTeam } = this.texts
    const message = isContinued ? stringFormat(importRetryingCont, helpLink(supportTeam)) : importRetrying
    this.tell({ data, message }, { type: 'success' })
    if (isContinued) return
    this.retryTimers.set(
      data.resourceId,
      setTimeout(() => this._onImportRetry({ data }, true), CONTINUED_RETRY_AFTER),
    )
  }

  _onImportFail({ data }: Payload): void {
    const { importFailed, convertFailed, supportTeam, keptInFolder, failedToImportMsg } = this.texts
    const failed = stringFormat(this.uploads.has(data.resourceId) ? importFailed : convertFailed, helpLink(supportTeam))
    const message = [...textsOf(data.reasons), data.item ? keptInFolder : '', failed].filter(Boolean).join(' ')
    this.tell({ data, message, status: failedToImportMsg, outcome: 'failed' }, { type: 'error', timeout: 0 })
  }

  _onImportComplete({ data }: Payload): void {
    const { completed, conversionCompleted, incompleteFeatures, importedMsg, leftOut } = this.texts
    const file = this.uploads.get(data.resourceId)
    const link = ` ${helpLink(incompleteFeatures)}`
    // An activity keeps its own name, whatever its file is called.
    const done = file
      ? withName(completed, data.item?.name || stemOf(file), link)
      : stringFormat(conversionCompleted, link)
    const reasons = textsOf(data.reasons).map((text) => `<li>${text}</li>`)
    const message = reasons.length > 0 ? `${done} <p>${leftOut}</p> <ul>${reasons.join(' ')}</ul>` : done
    const outcome = reasons.length > 0 ? 'incomplete' : 'done'
    this.tell({ data, message, status: importedMsg, outcome }, { type: 'success', timeout: 0 })
  }

  private fail(job: Pick<ImportStatus, 'resourceId' | 'sourceId'>, failure: unknown): void {
    this._endStatusPolling(job.resourceId)
    const [key = 'error.internal'] = errorKeysOf(failure)
    this.trigger(this.EVENTS.IMPORT_STATUS_FAILED, { data: { ...job, status: 'failed', reasons: [{ key }] } })
  }

  private tell(payload: Payload & { message: string; status?: string; outcome?: string }, notice: Partial<Notice>) {
    // The window opens by itself for what went wrong. A link is no more than words in a notice.
    if (this.toaster() && payload.outcome !== 'failed' && payload.outcome !== 'incomplete') {
      clearNotices()
      showNotice({ ...notice, text: TextUtils.get(payload.message.replace(/<a .*?<\/a>/g, '')).trim() })
    }
    this.trigger(this.EVENTS.IMPORT_STATUS_MESSAGE, payload)
  }
}

const stemOf = ({ name, extension }: FileItem) => name.slice(0, name.length - extension.length)

/** The link goes in first: a name may hold what looks like a placeholder. */
function withName(text: string, name: string, link: string): string {
  return stringFormat(stringFormat(text, '{0}', link), escapeHtml(name))
}

function helpLink(text: string): string {
  const address = escapeHtml(Environment.url + IMPORT_HELP_PATH)
  return `<a href="${address}" target="_blank" rel="noopener">${text}</a>`
}

function textsOf(reasons: Reason[] = []): string[] {
  const more = reasons.length - MOST_REASONS
  const texts = reasons.slice(0, MOST_REASONS).map((reason) => escapeHtml(reasonText(reason)))
  return more > 0 ? [...texts, stringFormat(lang.drive.uploader.andMore, more)] : texts
}
