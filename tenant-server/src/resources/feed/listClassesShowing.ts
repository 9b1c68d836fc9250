import type { Actor, Entry } from '../drive/core/Entry.ts'
import { findLosses } from '../drive/core/removeEntry.ts'
import { isOnCard } from '../learningActivities/inLessons.ts'

/** The classes in whose feeds a post would show items of the drive as deleted, once these or their folders are. */
export function listClassesShowing(actor: Actor, entries: readonly Entry[]): string[] {
  const items = entries
    .flatMap((entry) => findLosses(actor, entry))
    .filter(({ linkTo, objectId }) => !linkTo && !isOnCard(actor.db, objectId))
    .map(({ objectId }) => objectId)
  const sql = `SELECT DISTINCT class.title FROM post_attachment
    JOIN post_recipient USING (post_seq) JOIN class ON class.id = class_id
    WHERE post_attachment.id IN (SELECT value FROM json_each(?)) ORDER BY name_key(class.title)`
  return actor.db.values<string>(sql, JSON.stringify(items))
}
