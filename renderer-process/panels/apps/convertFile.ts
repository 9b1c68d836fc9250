/*
 * Settles on a folder that can be written before it starts the converter there. The file's own
 * folder is tried first, then whatever the user picks.
 */
import { i18n } from '#common/shell/i18n.ts'
import { converterService } from '../../services/converters/converterService.ts'
import type { ConversionOptions } from '../../services/converters/pdfExportService.ts'
import { dialogs } from '../../services/dialogs.ts'
import { FileSystemUtils } from '../../utils/FileSystemUtils.ts'
import { folderOf } from '../../utils/fileName.ts'

/** Makes a lesson beside the file, or in another folder where this one can't be written. Gives the lesson's path. */
export async function convertFile(filePath: string, options: ConversionOptions): Promise<string> {
  const folder = await findWritableFolder(folderOf(filePath))
  const { convertedFilePath } = await converterService.convert(filePath, folder, options)
  return convertedFilePath
}

/**
 * Asks again until a picked folder passes the check. A dialog that yields no folder ends the loop
 * and rejects, so `convertFile` then never reaches the converter.
 */
async function findWritableFolder(first: string): Promise<string> {
  let folder: string | undefined = first
  while (folder) {
    if (await canWrite(folder)) return folder
    folder = await dialogs.openFolder({
      parent: 'wheel',
      title: i18n.components.panels.Apps.selectDestFolderTitle,
    })
  }
  throw new Error('No writable folder selected')
}

/**
 * Turns a rejected check into `false`, whatever its reason, so the loop above can go on instead of
 * failing.
 */
function canWrite(folder: string): Promise<boolean> {
  return FileSystemUtils.hasWriteAccess(folder).then(
    () => true,
    () => false,
  )
}
