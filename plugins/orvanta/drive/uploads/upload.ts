import { oneRun } from '#foundation/events/oneRun.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { DriveResource } from '../services/DriveResource.ts'
import { noteWaiting } from './arrivals.ts'
import { runningImports } from './runningImports.ts'
import type { UploadRequest } from './startUpload.ts'

/** Lets the user choose files unless the request brings them, sends them and shows their progress. */
export function upload(request: UploadRequest): Promise<void> {
  // Whoever has dropped files may be at something else before the code is there.
  const isWaiting = request.files && noteWaiting()
  return withUploader(({ startUpload }) => startUpload(request, isWaiting))
}

export const convert = (file: DriveResource) => withUploader(({ convertToLesson }) => convertToLesson(file))

/** Shows the imports that a reload has interrupted only for the page. */
export const resumeImports = () =>
  runningImports.list().length > 0 && withUploader(({ followRunningImports }) => followRunningImports())

/** Its code comes when it is first needed, at once for all who wait for it: their files keep their order. */
const load = oneRun(() => import('./startUpload.ts'))

function withUploader(use: (uploader: typeof import('./startUpload.ts')) => Promise<void>): Promise<void> {
  return load().then(use, (error: unknown) => {
    ErrorLog.error('upload -> load', error)
    showError(lang.core.loadFailure.description)
  })
}
