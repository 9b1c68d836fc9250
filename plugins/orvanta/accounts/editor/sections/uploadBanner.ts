/*
 * Checks a chosen image, fetches an id for it and uploads it under that id. Each refusal ends in a
 * message and undefined, so a caller needs no error handling of its own.
 */
import { maxUploadSizeMB, ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { FileService, type UploadedFile } from '#drive/uploads/FileService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { explainRefusal } from '../../passwords/explainRefusal.ts'

/** Uploads the first of the chosen files as a banner. Where that fails it tells why, and gives nothing. */
export async function uploadBanner([file, another]: Iterable<File>): Promise<UploadedFile | undefined> {
  const { error: errors, fileSize } = lang.resourceAttachment
  // Only a warning: the first file is still uploaded.
  if (another) showNotice({ type: 'warning', text: errors.singleFileOnly })
  if (!file) return undefined
  if (!ResourceConstants.toUploadableRegex(ResourceConstants.COMPONENT_TYPES.IMAGE).test(file.type)) {
    showError(errors.unsupportedFileTypeSingle)
    return undefined
  }
  try {
    // An answer without data or with an empty list gives '' here rather than an exception.
    const { data: [baseId = ''] = [] } = await FetchClient.get<string[]>('/uuid/generate?size=1')
    // The `await` is needed: without it a failed upload would get past the catch below.
    return await FileService.uploadFile({
      imageData: file,
      baseType: FileService.FILE_BASE_TYPES.PUBLISHER_BANNER,
      baseId,
    })
  } catch (failure) {
    // Compares the thrown value itself, not a message inside it.
    const isTooLarge = failure === MESSAGE_KEYS.fileTooLarge
    showNotice({
      type: 'error',
      text: isTooLarge ? stringFormat(fileSize.maxSizeMessage, maxUploadSizeMB) : explainRefusal(failure),
    })
    return undefined
  }
}
