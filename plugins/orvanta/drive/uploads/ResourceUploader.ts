import { Observable } from '#foundation/events/Observable.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { CONVERSION_KEYS } from '#tenant-server/contract/imports.ts'
import { LARGEST_UPLOAD } from '#tenant-server/contract/paths.ts'
import { isOfKind } from '../services/componentTypes.ts'
import type { RawResource } from '../services/DriveResource.ts'
import { ResourceConstants } from '../services/ResourceConstants.ts'
import { reasonText } from './reasonText.ts'
import { type Sending, sendFile } from './sendFile.ts'
import { extensionOf, whyNotTaken } from './whyNotTaken.ts'

/** A chosen file, as the events hand it on. */
export interface FileItem {
  id: string
  name: string
  /** With its dot. */
  extension: string
  size: number | string
  /** Markup for the user. */
  message: string
}

export interface UploaderSettings {
  folderId?: string
  /** The object types that may be chosen; none stands for all. */
  objectTypes?: string[]
  /** The folder lists them in the order in which they were chosen. */
  inOrder?: boolean
}

const EVENTS = {
  RESOURCE_WILL_UPLOAD: 'resource:will:upload',
  RESOURCE_UPLOAD: 'resource:upload',
  RESOURCE_UPLOAD_PROGRESS: 'resource:upload:progress',
  RESOURCE_UPLOAD_SUCCESS: 'resource:upload:success',
  RESOURCE_PAGES_COUNTED: 'resource:pages:counted',
  RESOURCE_UPLOAD_ERROR: 'resource:upload:error',
  IMPORT_STATUS_CHECKED: 'import:status:checked',
  IMPORT_STATUS_RETRY: 'import:status:retry',
  IMPORT_STATUS_COMPLETED: 'import:status:completed',
  IMPORT_STATUS_FAILED: 'import:status:failed',
  IMPORT_STATUS_MESSAGE: 'import:status:message',
} as const

const MB = 1024 * 1024

/** One document after another: a page that waits for many takes the browser's lines to the school from all its pages. */
let counting: Promise<unknown> = Promise.resolve()

/** Checks files, sends them into a folder, and tells of every step. */
export class ResourceUploader extends Observable {
  readonly EVENTS = EVENTS
  protected readonly folderId: string | undefined
  private readonly objectTypes: string[]
  private readonly inOrder?: boolean

  constructor({ folderId, objectTypes = [], inOrder }: UploaderSettings = {}) {
    super()
    this.folderId = folderId
    this.objectTypes = objectTypes
    this.inOrder = inOrder
  }

  /** The extensions that it takes. */
  get FILE_TYPES(): string[] {
    const types = this.objectTypes.length > 0 ? this.objectTypes : Object.keys(ResourceConstants.OBJECT_TYPES)
    const takesWidgets = types.includes('WIDGET') && UserStore.hasPermission('WIDGET_UPLOAD')
    return [...ResourceConstants.toFileExtentions(types), ...(takesWidgets ? ['.zip'] : [])]
  }

  /** In bytes. */
  protected get limit(): number {
    return LARGEST_UPLOAD
  }

  protected get path(): string {
    return '/resource/upload'
  }

  protected get fields(): Record<string, string | undefined> {
    return { categoryObjectId: this.folderId }
  }

  /** Settles when all have been sent or turned down. */
  async upload(files: readonly File[]): Promise<void> {
    this.trigger(EVENTS.RESOURCE_WILL_UPLOAD, { files })
    await Promise.all(files.map((file) => this.send(file)))
  }

  /** Why a file isn't sent, if it isn't. */
  _handleBeforeUpload({ name, size }: File): string | undefined {
    if (!this.FILE_TYPES.includes(extensionOf(name))) return whyNotTaken(name, this.FILE_TYPES)
    return size > this.limit ? stringFormat(lang.drive.uploader.tooLarge, this.limit / MB) : undefined
  }

  _uploadItem({ name, size }: Pick<File, 'name'> & Partial<File>): FileItem {
    return { id: generateHouseId(false), name, extension: extensionOf(name), size: size || '0 kb', message: '' }
  }

  /** `cancel` stops the file, and nothing more is told of it. */
  _handleUpload(item: FileItem, cancel: () => void): void {
    this.trigger(EVENTS.RESOURCE_UPLOAD, { item, message: item.message, cancel })
  }

  _handleProgress(item: FileItem, progress: number): void {
    this.trigger(EVENTS.RESOURCE_UPLOAD_PROGRESS, { item, srcItem: item, message: item.message, progress })
  }

  /** `resource` is the new row of the folder. */
  _handleUploadSuccess(item: FileItem, { data: resource }: RestEnvelope): void {
    const row = resource as RawResource
    this.trigger(EVENTS.RESOURCE_UPLOAD_SUCCESS, { item, srcItem: item, resource })
    if (isOfKind(row.objectType, 'DOCUMENT', 'EXCEL'))
      counting = Promise.allSettled([counting]).then(() => this.countPages(row, item))
  }

  /** A document is stored before anybody has read it. This gives it its pages, or tells why it has none. */
  private async countPages(resource: RawResource, item: FileItem): Promise<void> {
    const url = `/resource/pages?resourceId=${resource.objectId}`
    // Its preview asks again.
    const pages = await RestClient.get<{ convertedPages: number; reason?: string }>({ url }).catch(() => undefined)
    if (pages?.convertedPages) {
      const { convertedPages } = pages
      const counted = { ...resource, convertedPages, thumbnailPath: 'thumbnail' }
      this.trigger(EVENTS.RESOURCE_PAGES_COUNTED, { resource: counted })
    } else if (pages?.reason === CONVERSION_KEYS.unreadable) {
      const data = { status: '', resourceId: '', sourceId: item.id }
      const message = escapeHtml(reasonText({ key: pages.reason }))
      this.trigger(EVENTS.IMPORT_STATUS_MESSAGE, { data, message, outcome: 'incomplete' })
    }
  }

  /** The message is markup. */
  _handleUploadError(item: FileItem, message = lang.drive.uploader.notSent): void {
    item.message = message
    this.trigger(EVENTS.RESOURCE_UPLOAD_ERROR, { item, srcItem: item, message })
  }

  protected transfer(sending: Sending): Promise<RestEnvelope> {
    return sendFile(sending)
  }

  private async send(file: File): Promise<void> {
    const item = this._uploadItem(file)
    const stop = new AbortController()
    this._handleUpload(item, () => stop.abort())
    const objection = this._handleBeforeUpload(file)
    if (objection) return this._handleUploadError(item, escapeHtml(objection))
    const onProgress = (percent: number) => this._handleProgress(item, percent)
    const { path, fields, inOrder: isAlone } = this
    await this.transfer({ path, fields, file, isAlone, signal: stop.signal, onProgress }).then(
      (answer) => this._handleUploadSuccess(item, answer),
      (failure: unknown) => {
        const [key] = errorKeysOf(failure)
        if (!stop.signal.aborted) this._handleUploadError(item, key && escapeHtml(reasonText({ key })))
      },
    )
  }
}
