import type { IncomingHttpHeaders } from 'node:http'
import { lookIntoFile } from '#common/files/lookIntoFile.ts'
import { countFrames } from '#foundation/richText/countFrames.ts'
import { countPixels, inPieces, MOVING_OF_STAFF } from '#foundation/richText/pictureData.ts'
import type { Store } from '../../store/Store.ts'
import { workingFor } from '../../work/workingFor.ts'
import { drawDrawing, drawMap } from './drawDrawing.ts'
import type { FileStore } from './FileStore.ts'
import { DRAWING, isLight } from './isLight.ts'
import type { Content } from './records.ts'
import { scalePicture } from './scalePicture.ts'
import { thumbnailOf } from './thumbnailOf.ts'

/** In pixels of the longer side: more than a board has; of a learner's, who may send dozens at once, about as many. */
const [LONGER_SIDE, LONGER_SIDE_OF_LEARNERS] = [4096, 2048]
/** A photo of a whole screen comes in a few seconds on a weak line, and the text of a long picture can be read. */
const SIDES_ON_PHONES = { longer: LONGER_SIDE, shorter: 960 }
/** Fewer pixels come as they are. */
const LARGE_ON_PHONES = 1280 ** 2

interface Means {
  db: Store
  files: FileStore
}

/** All phones say so; no board does, and of tablets only old ones. */
export const isPhone = ({ 'user-agent': browser = '' }: IncomingHttpHeaders): boolean => /\bMobile\b/.test(browser)

/** What pages show of a picture. On a phone it has no more pixels than its screen, unless it moves. */
export async function shownPicture(means: Means, file: Content, onPhone = false): Promise<Content | undefined> {
  const { files } = means
  const shown = (await isLight(files, file)) ? file : await boundPicture(means, file)
  if (!shown || !onPhone) return shown
  const path = files.pathOf(shown)
  const isLarge = await lookIntoFile(path, (readFile) => {
    const read = inPieces(readFile)
    return countPixels(read) > LARGE_ON_PHONES && countFrames(read, 1) <= 1
  })
  if (!isLarge) return shown
  return (await files.variant(shown, 'PHONE', () => scalePicture(path, SIDES_ON_PHONES))) ?? shown
}

/**
 * What pages show of a picture that isn't light: its pixels, in a bounded number, and of an animation its first picture.
 * What the staff has sent comes as it is where it moves a while longer than others' may; and so do their drawings, as a
 * board shows them sharp at any size, if they can be drawn soon. Of a map with too much in it for that come the pixels.
 */
async function boundPicture(means: Means, file: Content): Promise<Content | undefined> {
  const { db, files } = means
  const isDrawing = file.type === DRAWING
  const { isOfTeacher } = findSender(db, file)
  if (isOfTeacher) {
    if (isDrawing) {
      const isSoonDrawn = await thumbnailOf(files, file)
      return isSoonDrawn
        ? file
        : files.variant(file, 'PICTURE', () => drawMap(files.pathOf(file), LONGER_SIDE_OF_LEARNERS))
    }
    if (await isLight(files, file, MOVING_OF_STAFF)) return file
  }
  const path = files.pathOf(file)
  const side = isOfTeacher ? LONGER_SIDE : LONGER_SIDE_OF_LEARNERS
  return files.variant(file, 'PICTURE', () =>
    isDrawing ? drawDrawing(path, side) : scalePicture(path, { longer: side }),
  )
}

/** What lists show of a file. */
export async function smallPicture(means: Means, file: Content): Promise<Content | undefined> {
  const small = await thumbnailOf(means.files, file)
  if (small || file.type !== DRAWING || !findSender(means.db, file).isOfTeacher) return small
  return shownPicture(means, file)
}

/** Works on a file that somebody looks at. A card full of a learner's slow documents doesn't hold up the reader's own. */
export function besideOwn<Result>(db: Store, file: Content, work: () => Result): Result {
  const person = workingFor.getStore()
  const { isOfTeacher, senderId } = findSender(db, file)
  if (!person) return work()
  const name = person.isStaff && !isOfTeacher ? `${person.name} ${senderId}` : person.name
  return workingFor.run({ ...person, name, sender: isOfTeacher ? null : senderId }, work)
}

/**
 * Who has brought it first decides: what a learner has sent stays theirs when a teacher copies it, and the other way round.
 * A file of the drive belongs to its entry, and has no owner of its own.
 */
function findSender(db: Store, { hash }: Content) {
  const sql = `SELECT is_public OR account.type IS 'STAFF' AS isTheirs, account.id FROM resource_file file
    LEFT JOIN drive_entry entry ON object_id = file.id AND link_to IS NULL
    LEFT JOIN account ON account.id = coalesce(file.owner_id, author_id)
    WHERE hash = ? ORDER BY coalesce(entry.created_at, file.created_at) LIMIT 1`
  const sender = db.one<{ isTheirs: number; id: string | null }>(sql, hash)
  return { isOfTeacher: sender?.isTheirs !== 0, senderId: sender?.id }
}
