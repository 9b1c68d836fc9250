import { open } from 'node:fs/promises'
import { countPixels, MOST_PIXELS } from '#foundation/richText/pictureData.ts'
import type { FileStore } from './FileStore.ts'
import { isSimpleDrawing } from './isSimpleDrawing.ts'
import type { Content } from './records.ts'

export const DRAWING = 'image/svg+xml'

/** Some photos have a small one and much else before they say their size. */
const HEAD = 512 * 1024

/** The others are shown by few browsers, or never large. */
const BOUNDED = /^image\/(?:a?png|jpeg|gif|webp|bmp|avif)$/

/** Whether any browser shows the picture at once, as it is. */
export async function isLight(files: FileStore, file: Content): Promise<boolean> {
  if (file.type !== DRAWING && !BOUNDED.test(file.type)) return true
  const head = await readHead(files.pathOf(file))
  if (file.type === DRAWING) return isSimpleDrawing(head.toString())
  const pixels = countPixels((at, length) => head.subarray(at, at + length))
  return pixels > 0 && pixels <= MOST_PIXELS
}

async function readHead(path: string): Promise<Buffer> {
  const file = await open(path)
  try {
    const { buffer, bytesRead } = await file.read({ buffer: Buffer.alloc(HEAD) })
    return buffer.subarray(0, bytesRead)
  } finally {
    await file.close()
  }
}
