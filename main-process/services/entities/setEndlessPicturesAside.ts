import { rename, rm, stat } from 'node:fs/promises'
import { filesIn, ORIGINAL } from '#common/files/ArchiveService.ts'
import { isSimpleDrawing } from '#common/files/isSimpleDrawing.ts'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { logService } from '#common/LogService.ts'
import { countPixels, inPieces, LARGEST_PICTURE, type Read } from '#foundation/richText/pictureData.ts'
import { drawInTime, type Picture } from './drawInTime.ts'

/** Browsers draw what is called so, and nothing else. */
const DRAWING = /\.svgz?$/i

/** Phones' photos have fewer. A card with ten small files of more could take all memory. */
const MANY_PIXELS = 60_000_000

/**
 * Somebody else may have made what was unpacked here. Of a huge picture, pages show a bounded number of pixels, and one for
 * which each of them would stand still counts as missing. The original stays beside it, and in the file when that is saved.
 */
export async function setEndlessPicturesAside(folder: string): Promise<void> {
  const unsure: Picture[] = []
  for (const path of (await filesIn(folder)).values()) {
    const isDrawing = DRAWING.test(path)
    const pixels = isDrawing ? 0 : await lookIntoFile(path, pixelsOf)
    if (pixels > LARGEST_PICTURE) await rename(path, path + ORIGINAL)
    else if (isDrawing ? !(await lookIntoFile(path, isSimpleDrawing)) : pixels > MANY_PIXELS) {
      const { size } = await stat(path)
      unsure.push({ path, size, target: isDrawing ? undefined : `${path}.small` })
    }
  }
  const failed = await drawInTime(unsure).catch((error) => logService.error('setEndlessPicturesAside', error))
  if (!failed) return
  for (const picture of unsure) {
    const { path, target } = picture
    const isDrawn = !failed.includes(picture)
    if (isDrawn && !target) continue
    await rename(path, path + ORIGINAL)
    if (target) await (isDrawn ? rename(target, path) : rm(target, { force: true }))
  }
}

export function pixelsOf(read: Read): number {
  try {
    return countPixels(inPieces(read))
  } catch {
    // It is too short to be a picture.
    return 0
  }
}
