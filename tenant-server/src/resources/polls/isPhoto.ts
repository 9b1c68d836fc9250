import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { countFrames } from '#foundation/richText/countFrames.ts'
import { countPixels, inPieces } from '#foundation/richText/pictureData.ts'

/** In pixels. Learners' pages send photos of less than half as many, and a board draws those of a whole class at once. */
const LARGEST_PHOTO = 4_000_000

/** Whether a learner's page can have taken the picture: none that moves, and no huge one. */
export function isPhoto(path: string): Promise<boolean> {
  return lookIntoFile(path, (bytes) => {
    const read = inPieces(bytes)
    try {
      return countPixels(read) <= LARGEST_PHOTO && countFrames(read, 1) <= 1
    } catch {
      // It ends before it has said how large it is.
      return false
    }
  })
}
