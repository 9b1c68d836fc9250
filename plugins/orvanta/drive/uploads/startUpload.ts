import { runInAction } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import { isOfKind } from '../services/componentTypes.ts'
import type { DriveResource, RawResource } from '../services/DriveResource.ts'
import { type Arrival, arrivals, converting, noteWaiting } from './arrivals.ts'
import { chooseFiles } from './chooseFiles.ts'
import { ARCHIVE_IMPORTERS, IMPORTERS } from './IMPORTERS.ts'
import { type ImportStatus, ImportUploader } from './ImportUploader.ts'
import { ResourceUploader, type UploaderSettings } from './ResourceUploader.ts'
import { runningImports } from './runningImports.ts'
import { UploadProgressWindow } from './UploadProgressWindow.tsx'
import { extensionOf } from './whyNotTaken.ts'

export interface UploadRequest extends UploaderSettings {
  /** "UPLOAD" for any file, else the kind of import. */
  type: 'UPLOAD' | keyof typeof IMPORTERS
  /** Of a CSV file: "NUMBER", "SHORT_TEXT", "MULTIPLE_CHOICE" or "MATH". */
  questionType?: string
  folderId: string
  /** Without them the user is asked to choose some, or one. */
  files?: readonly File[]
  isSingle?: boolean
  /** Something has come into the folder. */
  onArrived?: (item: RawResource) => void
}

/** Pages that a class looks at. */
const PRESENTING = '.ov-lesson-presenter, .ov-presenter-remote, .ov-assessment-presenter, .activity-player-wrapper'

/** It stays while the user goes to other pages. */
let progressWindow: UploadProgressWindow | undefined

/** Sends files into a folder and shows their progress. Whether the user waits is noted from now on, unless it was before. */
export async function startUpload(request: UploadRequest, noted?: () => boolean): Promise<void> {
  const uploaders = uploadersFor(request)
  const types = uploaders.flatMap(({ FILE_TYPES }) => FILE_TYPES)
  const files = request.files ?? (await chooseFiles(types, { multiple: !request.isSingle }))
  // The first also tells of the files that none takes.
  const uploaderOf = ({ name }: File) =>
    uploaders.find(({ FILE_TYPES }) => FILE_TYPES.includes(extensionOf(name))) ?? uploaders[0]
  const isWaiting = noted ?? noteWaiting()
  await Promise.all(
    uploaders.map((uploader) => {
      follow(uploader, isWaiting, request.onArrived)
      return uploader.upload(files.filter((file) => uploaderOf(file) === uploader))
    }),
  )
}

/** Makes a lesson from a presentation, a flipchart or a notebook file of the drive. */
export async function convertToLesson({ id, name, objectType }: DriveResource): Promise<void> {
  if (converting.has(id)) return
  const { POWERPOINT, FLIPCHART, NOTEBOOK } = IMPORTERS
  const row = isOfKind(objectType, 'POWERPOINT') ? POWERPOINT : isOfKind(objectType, 'FLIPCHART') ? FLIPCHART : NOTEBOOK
  const importer = new ImportUploader(row)
  const item = importer._uploadItem({ name })
  const shown = follow(importer, noteWaiting())
  shown.addItem({ id: item.id, name, status: lang.drive.uploader.convertingMsg })
  shown.show()
  runInAction(() => converting.add(id))
  for (const end of [importer.EVENTS.IMPORT_STATUS_COMPLETED, importer.EVENTS.IMPORT_STATUS_FAILED])
    importer.bind(end, () => runInAction(() => converting.delete(id)))
  await importer.convert({ id, name }, item.id)
}

/** After a reload, shows what the server goes on importing. */
export async function followRunningImports(): Promise<void> {
  if (progressWindow) return
  for (const { jobId, importerType, name, isUpload } of runningImports.list()) {
    const row = Object.values(IMPORTERS).find((one) => one.importerType === importerType)
    if (!row) continue
    const importer = new ImportUploader(row)
    const item = importer._uploadItem({ name })
    const shown = follow(importer)
    shown.addItem({ id: item.id, name, status: lang.drive.uploader[isUpload ? 'uploadedMsg' : 'convertingMsg'] })
    shown.show()
    importer.resume(jobId, item, isUpload)
  }
}

function uploadersFor({ type, ...settings }: UploadRequest): ResourceUploader[] {
  if (type !== 'UPLOAD') return [new ImportUploader(IMPORTERS[type], settings)]
  const { objectTypes = [] } = settings
  const archives = ARCHIVE_IMPORTERS.filter((row) => objectTypes.length === 0 || objectTypes.includes(row.type))
  return [new ResourceUploader(settings), ...archives.map((row) => new ImportUploader(row, settings))]
}

function follow(
  uploader: ResourceUploader,
  isWaiting = () => false,
  onArrived?: UploadRequest['onArrived'],
): UploadProgressWindow {
  progressWindow ??= new UploadProgressWindow()
  const shown = progressWindow
  void shown.create()
  shown.follow(uploader)
  const announce = (item?: RawResource) => {
    if (!item) return
    onArrived?.(item)
    arrivals.publish({ item, isAwaited: isWaiting() } satisfies Arrival)
  }
  const { EVENTS } = uploader
  uploader.bind(EVENTS.RESOURCE_UPLOAD_SUCCESS, ({ resource }: { resource?: RawResource }) => announce(resource))
  uploader.bind(EVENTS.RESOURCE_PAGES_COUNTED, ({ resource }: { resource: RawResource }) => announce(resource))
  uploader.bind(EVENTS.IMPORT_STATUS_MESSAGE, ({ data }: { data: ImportStatus }) => announce(data.item))
  if (uploader instanceof ImportUploader) uploader.toaster = () => !shown.opened && !document.querySelector(PRESENTING)
  return shown
}
