import { rename } from 'node:fs/promises'
import { filesIn } from '#common/files/ArchiveService.ts'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { MOST_PIXELS } from '#common/shell/localFiles.ts'
import { countPixels, inPieces } from '#foundation/richText/pictureData.ts'

/**
 * Somebody else may have made what was unpacked here. Pictures for which each page that shows them would stand still get another
 * name, and so count as missing. They stay in the file when it is saved.
 */
export async function setEndlessPicturesAside(folder: string): Promise<void> {
  for (const path of (await filesIn(folder)).values()) {
    if (await lookIntoFile(path, isEndless)) await rename(path, `${path}.endless`)
  }
}

function isEndless(read: Parameters<typeof inPieces>[0]): boolean {
  try {
    return countPixels(inPieces(read)) > MOST_PIXELS
  } catch {
    // It is too short to be a picture.
    return false
  }
}
