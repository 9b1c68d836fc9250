/*
 * Keeps what a badge has beyond its drive entry: points, look and picture, in a row under the
 * entry's objectId. requireBadge is the way in when acting for a user, as it checks right and
 * kind; readBadge and writeBadge check neither. badgeKind gives the drive what it needs to
 * describe, copy and remove a badge along with its entry.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import type { ListedBadge } from '../../../contract/badges.ts'
import type { Store } from '../../store/Store.ts'
import { denied } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { realEntry } from '../drive/core/findEntry.ts'
import type { Kind } from '../drive/core/Kind.ts'
import type { Right } from '../drive/core/Rights.ts'
import { requireRight } from '../drive/core/rightsOf.ts'

export const BADGE = 'BEHAVIORAL_BADGE'

export interface StoredBadge {
  points: number
  metadata: string
  fileId: string
}

export function readBadge(db: Store, id: string): StoredBadge {
  // The id must have a row: the ! only tells the compiler so, and a missing one would come back as
  // undefined.
  return db.one<StoredBadge>('SELECT points, metadata, file_id AS fileId FROM badge WHERE id = ?', id)!
}

export function writeBadge(db: Store, id: string, badge: StoredBadge): void {
  // Serves new and changed badges alike. A row with the same id is replaced whole, so all three
  // values have to be passed.
  const sql = 'INSERT OR REPLACE INTO badge (id, points, metadata, file_id) VALUES (@id, @points, @metadata, @fileId)'
  db.save(sql, { ...badge, id })
}

export function requireBadge(reader: Reader, id: string, right: Right): Entry {
  // The right is checked on the entry asked for, the kind on what realEntry makes of it. Callers
  // go on with the objectId of the result, not with the id they sent.
  const entry = realEntry(reader.db, requireRight(reader, id, right))
  if (entry.objectType !== BADGE) throw denied()
  return entry
}

/** Those in the user's own drive and in her shared folders. A plain join would look for them through the whole drive. */
export function listBadges(db: Store, userId: string): ListedBadge[] {
  // SQLite keeps the order of a CROSS JOIN, so it walks the badges and looks up the entry of each.
  // points < 0 is 0 or 1, which puts badges that take points off after the others.
  return db
    .all<{ id: string; name: string; points: number; fileId: string }>(
      `SELECT badge.id, name, points, file_id AS fileId
       FROM badge CROSS JOIN drive_entry ON object_id = badge.id AND link_to IS NULL AND deleted = 0
       WHERE (place = 'user_drive' AND owner_id = ?) OR root_id IN (SELECT entry_id FROM drive_member WHERE account_id = ?)
       ORDER BY points < 0, name_key(name), badge.id`,
      userId,
      userId,
    )
    .map(({ fileId, ...badge }) => ({ ...badge, badgeImageData: downloadPath(fileId) }))
}

export const badgeKind: Kind = {
  describe({ db }, { objectId }) {
    const { points, metadata, fileId } = readBadge(db, objectId)
    return { points, badgeMetadata: metadata, badgeImageData: downloadPath(fileId) }
  },
  summarize: ({ db }, { objectId }) => ({ thumbnailResourceId: readBadge(db, objectId).fileId }),
  // The copy gets the file id of the original, so both show the same stored picture.
  copy: ({ db }, original, copy) => void writeBadge(db, copy.objectId, readBadge(db, original.objectId)),
  rows: ({ objectId }) => [['badge', 'id = ?', objectId]],
  remove: ({ db }, { objectId }) => void db.run('DELETE FROM badge WHERE id = ?', objectId),
}
