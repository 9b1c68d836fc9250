import type { Store } from '../../store/Store.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { withMembers } from '../drive/core/tree.ts'
import { listHeldActivities } from '../learningActivities/inLessons.ts'

/** What decides whether and how its author may publish an entry. */
export function describePublishing(db: Store, entry: Entry) {
  const all = withMembers(db, entry).flatMap((member) => [member, ...listHeldActivities(db, member)])
  return {
    hasNonPublishableContent: all.some(
      (one) => one.fromProduct !== null || one.authorId !== entry.authorId || holdsWorkOfOthers(db, one),
    ),
    hasAuthenticatedContent: all.some(({ properties }) => properties.hasAuthenticatedContent),
  }
}

/** A file that came from a product, or a question that somebody else has protected. */
function holdsWorkOfOthers(db: Store, { id, objectId }: Entry): boolean {
  return !!db.one(
    `SELECT 1 FROM drive_file JOIN drive_entry ON object_id = file_id WHERE entry_id = ? AND from_product IS NOT NULL
     UNION ALL SELECT 1 FROM question WHERE protected AND section_id IS NULL AND bank_id = ?
     UNION ALL SELECT 1 FROM question WHERE protected AND section_id IN (
       SELECT id FROM assessment_section WHERE assessment_id IN (SELECT id FROM assessment WHERE id = ? OR lesson_id = ?))`,
    ...[id, objectId, objectId, objectId],
  )
}
