import { readSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { inPieces, isBounded, type MovingLimits } from '#foundation/richText/pictureData.ts'
import type { FileStore } from './FileStore.ts'
import { isSimpleDrawing } from './isSimpleDrawing.ts'
import type { Content } from './records.ts'

export const DRAWING = 'image/svg+xml'

/** No simple drawing is longer, whatever its letters. */
const HEAD = 256 * 1024

/** The others are shown by few browsers, or never large. */
const BOUNDED = /^image\/(?:a?png|jpeg|gif|webp|bmp|avif)$/

/** By their hash, and what may move. A class asks for a picture all at once, and a long one takes a while to look through. */
const judged = new Map<string, boolean>()
const MOST_JUDGED = 10_000

/** Whether any browser shows the picture at once, as it is. */
export async function isLight(files: FileStore, content: Content, moving?: MovingLimits): Promise<boolean> {
  const { type, hash } = content
  if (type !== DRAWING && !BOUNDED.test(type)) return true
  const key = `${hash} ${moving?.all}`
  const known = judged.get(key)
  if (known !== undefined) return known
  const isFine = await judge(files.pathOf(content), type, moving)
  if (judged.size >= MOST_JUDGED) judged.clear()
  judged.set(key, isFine)
  return isFine
}

async function judge(path: string, type: string, moving?: MovingLimits): Promise<boolean> {
  const file = await open(path)
  try {
    const read = (at: number, length: number) => {
      const bytes = Buffer.alloc(length)
      return bytes.subarray(0, readSync(file.fd, bytes, 0, length, at))
    }
    return type === DRAWING ? isSimpleDrawing(read(0, HEAD).toString()) : isBounded(inPieces(read), moving)
  } finally {
    await file.close()
  }
}
