import type { User } from '../../auth/users.ts'
import type { Call } from '../../http/resource.ts'
import { mayOpenDeliveryFile } from '../assessmentEngine/rights.ts'
import { mayOpenTrackerFile } from '../assignments/rights.ts'
import { mayOpenAwardPicture } from '../badges/awards.ts'
import { mayReadFile } from '../drive/core/files.ts'
import { mayOpenPostFile } from '../feed/rights.ts'
import { isPreviewFile } from '../marketplace/rights.ts'
import { mayOpenPollFile } from '../polls/rights.ts'
import { isShownBanner } from '../profile/rights.ts'
import { isShownToLearner } from '../sessions/shownToLearners.ts'
import type { StoredFile } from './records.ts'
import { isOfWeb } from './webPictures.ts'

/** Who asks for a file. Guests have no user, but their cookies are among the headers. */
export type FileReader = Pick<Call, 'db' | 'now' | 'headers'> & { user: User | null }

export type Ground = (reader: FileReader, file: StoredFile) => boolean

/** Every reason for which somebody may read a file; nothing else opens one. Cheap ones come first. */
const GROUNDS: readonly Ground[] = [
  (_, file) => file.isPublic || isOfWeb(file),
  // Whoever has brought a file sees it before anything uses it.
  ({ user }, file) => user !== null && user.id === file.ownerId,
  (reader, file) => isShownBanner(reader, file.id),
  (reader, file) => isPreviewFile(reader, file.id),
  (reader, file) => isShownToLearner(reader, file.id),
  (reader, file) => mayOpenPollFile(reader, file.id),
  (reader, file) => mayOpenDeliveryFile(reader, file.id),
  (reader, file) => mayOpenPostFile(reader, file.id),
  (reader, file) => mayOpenTrackerFile(reader, file.id),
  (reader, file) => mayOpenAwardPicture(reader, file.id),
  (reader, file) => mayReadFile(reader, file.id),
]

export function mayOpenFile(reader: FileReader, file: StoredFile): boolean {
  return GROUNDS.some((ground) => ground(reader, file))
}
