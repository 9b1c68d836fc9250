/*
 * Asks the teacher for a file to insert, and tells of failures to save, load or insert in dialogs
 * that belong to this window. Errors of unknown shape are sorted by their codes into translated
 * texts. The functions for messages answer with the number that the dialog gives back.
 */
import { isDiskFull } from '#common/files/isDiskFull.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { LocalFile } from '#common/shell/localFiles.ts'
import { host } from '../../host.ts'
import { fileNameOf } from '../../utils/fileName.ts'
import { dialogs } from '../dialogs.ts'
import { USES, type Use } from './insertLocalFile.ts'

/** Nothing when the teacher cancels. */
export function chooseFile(use: Use): Promise<string | undefined> {
  // Filters want "png", not ".png".
  const extensions = USES[use].map((extension) => extension.slice(1))
  const filters = [{ name: i18n.components.lesson.filters[use], extensions }]
  return dialogs.openFile({ parent: host.windowId, filters })
}

/** `isUnasked` for what is saved without a wish of the teacher, who goes on typing. A whiteboard has no place to choose. */
export function showSaveError(
  error: unknown,
  {
    isWhiteboard = false,
    title = '',
    buttons = [i18n.components.panels.Apps.lessonSaveErrorOK],
    isUnasked = false,
  } = {},
): Promise<number> {
  const texts = i18n.components.panels.Apps
  // Object() turns null or undefined into an empty object, so even an error without a value can be
  // taken apart.
  const { code, errorCode } = Object(error)
  // The first match wins: a locked place, then a full disk, then a name that is too long, then the
  // general text.
  const message =
    errorCode === 'NO_WRITE_ACCESS' || lockedCodes.includes(code)
      ? texts.lessonSaveWriteAccessErrorMessage
      : isDiskFull(error)
        ? texts[isWhiteboard ? 'whiteboardSaveNoRoomMessage' : 'lessonSaveNoRoomMessage']
        : texts[errorCode === 'TOO_LONG' ? 'lessonSaveTooLongMessage' : 'lessonSaveErrorMessage']
  const ownTitle = texts[isWhiteboard ? 'whiteboardSaveErrorTitle' : 'lessonSaveErrorTitle']
  return dialogs.message({ parent: host.windowId, title: title || ownTitle, message, buttons, isUnasked })
}

const lockedCodes = ['EACCES', 'EPERM', 'EROFS']

export function showLoadError(): Promise<number> {
  const texts = i18n.components.panels.Apps
  return tell(texts.lessonLoadErrorTitle, texts.lessonLoadErrorMessage, texts.lessonLoadErrorOK)
}

/** Failures of the system come with a code, and in words that are not for teachers. */
export function showInsertError(error: unknown, file?: LocalFile): Promise<number> {
  const texts = i18n.components.lesson.insert
  // A thrown value without a message, such as a plain string, gets the general text.
  const { code, message = texts.notCopied } = Object(error)
  // The name is given by a function, because in a plain replacement text a "$&" in a file's name
  // would be read as a pattern.
  const title = typeof file === 'string' ? texts.failed.replace('{0}', () => fileNameOf(file)) : texts.pictureFailed
  return tell(title, code ? texts.notCopied : message, i18n.components.panels.Apps.lessonLoadErrorOK)
}

function tell(title: string, message: string, button: string): Promise<number> {
  return dialogs.message({ parent: host.windowId, title, message, buttons: [button] })
}
