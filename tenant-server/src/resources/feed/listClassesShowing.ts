import type { Actor } from '../drive/core/Entry.ts'
import { findLosses } from '../drive/core/removeEntry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { topsOf } from '../drive/core/tree.ts'
import { isOnCard } from '../learningActivities/inLessons.ts'

/** The classes in whose feeds a post would show items of the drive as deleted, once these or their folders are. */
export function listClassesShowing(actor: Actor, ids: readonly string[]): string[] {
  const chosen = ids.map((id) => requireRight(actor, id, 'move'))
  const items = topsOf(actor.db, chosen)
    .flatMap((entry) => findLosses(actor, entry))
    .filter(({ linkTo, objectId }) => !linkTo && !isOnCard(actor.db, objectId))
    .map(({ objectId }) => objectId)
  const sql = `SELECT DISTINCT class.title FROM post_attachment
    JOIN post_recipient USING (post_seq) JOIN class ON class.id = class_id
    WHERE post_attachment.id IN (SELECT value FROM json_each(?)) ORDER BY name_key(class.title)`
  return actor.db.values<string>(sql, JSON.stringify(items))
}
