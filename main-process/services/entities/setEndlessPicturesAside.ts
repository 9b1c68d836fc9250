import { rename } from 'node:fs/promises'
import { filesIn } from '#common/files/ArchiveService.ts'
import { isSimpleDrawing } from '#common/files/isSimpleDrawing.ts'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { logService } from '#common/LogService.ts'
import { MOST_PIXELS } from '#common/shell/localFiles.ts'
import { countPixels, inPieces, type Read } from '#foundation/richText/pictureData.ts'
import { findEndlessDrawings } from './findEndlessDrawings.ts'

/** Browsers draw what is called so, and nothing else. */
const DRAWING = /\.svgz?$/i

/**
 * Somebody else may have made what was unpacked here. Pictures for which each page that shows them would stand still get another
 * name, and so count as missing. They stay in the file when it is saved.
 */
export async function setEndlessPicturesAside(folder: string): Promise<void> {
  const endless: string[] = []
  const drawings: string[] = []
  for (const path of (await filesIn(folder)).values()) {
    if (!DRAWING.test(path)) {
      if (await lookIntoFile(path, isEndless)) endless.push(path)
    } else if (!(await lookIntoFile(path, isSimple))) drawings.push(path)
  }
  try {
    endless.push(...(await findEndlessDrawings(drawings)))
  } catch (error) {
    logService.error('setEndlessPicturesAside', error)
  }
  for (const path of endless) await rename(path, `${path}.endless`)
}

function isEndless(read: Read): boolean {
  try {
    return countPixels(inPieces(read)) > MOST_PIXELS
  } catch {
    // It is too short to be a picture.
    return false
  }
}

/** No simple drawing is longer, whatever its letters. */
const isSimple = (read: (at: number, length: number) => Buffer) => isSimpleDrawing(read(0, 256 * 1024).toString())
