import { isSimpleDrawing } from '#common/files/isSimpleDrawing.ts'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { inPieces, isBounded, type MovingLimits } from '#foundation/richText/pictureData.ts'
import type { FileStore } from './FileStore.ts'
import type { Content } from './records.ts'

export const DRAWING = 'image/svg+xml'

/** The others are shown by few browsers, or never large. */
const BOUNDED = /^image\/(?:a?png|jpeg|gif|webp|bmp|avif)$/
/** Browsers go by what a file begins with, and so show pictures that pass for a text or a film. */
const IN_DISGUISE = /^(?:\x89PNG|\xff\xd8\xff|GIF8|RIFF.{4}WEBP|.{4}ftyp.*avi[fs])/s
/** Bytes that are searched for that. */
const HEAD = 256 * 1024

/** By their hash, and what may move. A class asks for a picture all at once, and a long one takes a while to look through. */
const judged = new Map<string, boolean>()
const MOST_JUDGED = 10_000

/** Whether any browser shows the picture at once, as it is. */
export async function isLight(files: FileStore, content: Content, moving?: MovingLimits): Promise<boolean> {
  const { type, hash } = content
  const key = `${hash} ${moving?.all}`
  const known = judged.get(key)
  if (known !== undefined) return known
  const isFine = await judge(files.pathOf(content), type, moving)
  if (judged.size >= MOST_JUDGED) judged.clear()
  judged.set(key, isFine)
  return isFine
}

function judge(path: string, type: string, moving?: MovingLimits): Promise<boolean> {
  return lookIntoFile(path, (read) => {
    if (type === DRAWING) return isSimpleDrawing(read)
    const isShown = BOUNDED.test(type) || IN_DISGUISE.test(read(0, HEAD).toString('latin1'))
    return !isShown || isBounded(inPieces(read), moving)
  })
}
