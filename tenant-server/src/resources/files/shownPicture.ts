import { open } from 'node:fs/promises'
import { countPixels, MOST_PIXELS } from '#foundation/richText/pictureData.ts'
import type { Store } from '../../store/Store.ts'
import { drawDrawing } from './drawDrawing.ts'
import type { FileStore } from './FileStore.ts'
import { isSimpleDrawing } from './isSimpleDrawing.ts'
import type { Content } from './records.ts'
import { scalePicture } from './scalePicture.ts'

export const DRAWING = 'image/svg+xml'

/** In pixels of the longer side: more than a board has. */
const LONGER_SIDE = 4096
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

/**
 * What pages show of a picture that isn't light: its pixels, in a bounded number. Only drawings of the staff come as they
 * are, as a board shows them sharp at any size.
 */
export async function shownPicture(
  means: { db: Store; files: FileStore },
  file: Content,
): Promise<Content | undefined> {
  const { db, files } = means
  const isDrawing = file.type === DRAWING
  if (isDrawing && isOfStaff(db, file)) return file
  const path = files.pathOf(file)
  const box = { width: LONGER_SIDE, height: LONGER_SIDE }
  return files.variant(file, 'PICTURE', () =>
    isDrawing ? drawDrawing(path, LONGER_SIDE / 2) : scalePicture(path, box),
  )
}

/** What a learner has sent stays theirs when a teacher copies it. */
function isOfStaff(db: Store, { hash }: Content): boolean {
  const sql = `SELECT 1 FROM resource_file LEFT JOIN account ON account.id = owner_id
    WHERE hash = ? AND NOT is_public AND ifnull(account.type, '') != 'STAFF'`
  return db.one(sql, hash) === undefined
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
