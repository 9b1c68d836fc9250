/*
 * Tells the drive how to describe, copy, create and remove learning activities. The content lies
 * in a table of its own, which `objectId` points to, while pictures are files that the content
 * names by id.
 */
import type { Kind } from '../drive/core/Kind.ts'
import { copyFile } from '../files/records.ts'
import { leaveToHolders } from './inLessons.ts'
import { changePictures, listPictures } from './pictures.ts'
import { EMPTY_CONTENT, readContent, readGameType, writeContent } from './records.ts'

export const activityKind: Kind = {
  describe({ db }, { objectId }) {
    const { activityItemDTOs: _, ...settings } = readContent(db, objectId)
    return settings
  },
  summarize: ({ db }, { objectId }) => ({ ...readGameType(db, objectId) }),
  copy({ db, newId }, original, copy) {
    const content = readContent(db, original.objectId)
    // Each picture gets a new id, even if the content names it several times, so the copy doesn't
    // depend on the original's files.
    const ids = new Map([...listPictures(content)].map((id) => [id, newId()]))
    for (const [from, id] of ids) {
      copyFile(db, from, { id, ownerId: null })
      // Only the copy's entry is changed, and its cover is left alone.
      db.run('UPDATE drive_file SET file_id = ? WHERE entry_id = ? AND file_id = ? AND is_cover = 0', id, copy.id, from)
    }
    writeContent(
      db,
      copy.objectId,
      changePictures(content, (id) => ids.get(id) ?? id),
    )
  },
  willRemove: leaveToHolders,
  rows: ({ objectId }) => [['learning_activity', 'id = ?', objectId]],
  remove: ({ db }, { objectId }) => void db.run('DELETE FROM learning_activity WHERE id = ?', objectId),
  createEmpty: ({ db }, { objectId }) => writeContent(db, objectId, EMPTY_CONTENT),
}
