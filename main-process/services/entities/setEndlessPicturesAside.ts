import { rename, rm, stat } from 'node:fs/promises'
import { filesIn, ORIGINAL } from '#common/files/ArchiveService.ts'
import { isSimpleDrawing } from '#common/files/isSimpleDrawing.ts'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { logService } from '#common/LogService.ts'
import {
  countPixels,
  inPieces,
  LARGEST_PICTURE,
  MOVING_OF_STAFF,
  movesWithin,
  type Read,
} from '#foundation/richText/pictureData.ts'
import { drawInTime, type Picture } from './drawInTime.ts'

/** Browsers draw what is called so, and nothing else. */
const DRAWING = /\.svgz?$/i

/** Phones' photos have fewer. A card with ten small files of more could take all memory. */
const MANY_PIXELS = 60_000_000

/**
 * Somebody else may have made what was unpacked here. Of a huge picture, pages show a bounded number of pixels, and of a long
 * animation its first picture. One for which each of them would stand still counts as missing. The original stays beside it, and
 * in the file when that is saved.
 */
export async function setEndlessPicturesAside(folder: string): Promise<void> {
  const unsure: Picture[] = []
  for (const path of (await filesIn(folder)).values()) {
    if (await lookIntoFile(path, (read) => isLight(path, read))) continue
    const isDrawing = DRAWING.test(path)
    if (!isDrawing && (await lookIntoFile(path, pixelsOf)) > LARGEST_PICTURE) await rename(path, path + ORIGINAL)
    else {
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

/** Whether pages show the file at once, or no picture in it. */
export function isLight(path: string, read: (at: number, length: number) => Buffer): boolean {
  if (DRAWING.test(path)) return isSimpleDrawing(read)
  const pixels = pixelsOf(read)
  return pixels <= MANY_PIXELS && movesWithin(inPieces(read), pixels, MOVING_OF_STAFF)
}

export function pixelsOf(read: Read): number {
  try {
    return countPixels(inPieces(read)) || countInAvif(read)
  } catch {
    // It is too short to be a picture.
    return 0
  }
}

/** One of two kilobytes can have as many as any other. Those of its parts count, too, and it names all sizes at its beginning. */
function countInAvif(read: Read): number {
  const head = Buffer.from(read(0, 64 * 1024))
  const kinds = head.toString('latin1', 4, 80)
  if (!/^ftyp.*avi[fs]/s.test(kinds)) return 0
  // A moving one has other sizes, which lie anywhere.
  if (kinds.startsWith('ftypavis')) return MANY_PIXELS + 1
  let most = 0
  for (let at = head.indexOf('ispe'); at >= 0 && at + 16 <= head.length; at = head.indexOf('ispe', at + 4)) {
    most = Math.max(most, head.readUInt32BE(at + 8) * head.readUInt32BE(at + 12))
  }
  return most || Infinity
}
