import type { FileAnswer } from '../../http/FileAnswer.ts'
import type { Means } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { type PackedEntity, packEntities } from '../archives/packEntity.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { listPictures } from './pictures.ts'
import { readContent } from './records.ts'
import { requireActivity } from './rights.ts'
import { activityToWire } from './toWire.ts'

/** A file that the desktop application opens. */
export function exportActivity(call: Actor & Pick<Means, 'files'>, id: string): FileAnswer {
  const entry = requireActivity(call, id, 'copy')
  return packEntities(call, entry.name, toPackedActivity(call.db, entry))
}

/** The activity as it lies in its own file, or in a lesson's. */
export function toPackedActivity(db: Store, entry: Entry): PackedEntity {
  // Its place and its cover stay at the school.
  const { categoryObjectId: _, thumbnailResource: __, ...record } = activityToWire(db, entry)
  const fileIds = [...listPictures(readContent(db, entry.objectId))]
  return { kind: 'activity', id: entry.objectId, text: JSON.stringify(record), fileIds }
}
