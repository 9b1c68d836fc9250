import type { Store } from '../../store/Store.ts'
import { drawDrawing } from './drawDrawing.ts'
import type { FileStore } from './FileStore.ts'
import { DRAWING } from './isLight.ts'
import type { Content } from './records.ts'
import { scalePicture } from './scalePicture.ts'
import { thumbnailOf } from './thumbnailOf.ts'

/** In pixels of the longer side: more than a board has. */
const LONGER_SIDE = 4096

/**
 * What pages show of a picture that isn't light: its pixels, in a bounded number. Only drawings of the staff come as they
 * are, as a board shows them sharp at any size, if they can be drawn in time at all.
 */
export async function shownPicture(
  means: { db: Store; files: FileStore },
  file: Content,
): Promise<Content | undefined> {
  const { db, files } = means
  const isDrawing = file.type === DRAWING
  if (isDrawing && isOfStaff(db, file)) return (await thumbnailOf(files, file)) && file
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
