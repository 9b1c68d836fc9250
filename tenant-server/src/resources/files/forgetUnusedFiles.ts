import type { Store } from '../../store/Store.ts'

/**
 * Long enough for a page to save what it has uploaded, and for a user to undo or paste what was cut: also on the Monday after
 * a board or a laptop was left open.
 */
const KEPT_UNUSED = 7 * 24 * 60 * 60_000

/** Deletes the rows of files that no row of any table has referenced for a week, and what was made from them. */
export function forgetUnusedFiles(db: Store, now: number): void {
  const references = db.all<{ holder: string; field: string }>(
    `SELECT holder.name AS holder, reference."from" AS field
     FROM sqlite_schema AS holder, pragma_foreign_key_list(holder.name) AS reference
     WHERE holder.type = 'table' AND reference."table" = 'resource_file'`,
  )
  const uses = references.map(({ holder, field }) => `id IN (SELECT "${field}" FROM "${holder}")`)
  const isUsed = `(${['is_public', ...uses].join(' OR ')}) IS TRUE`
  db.together(() => {
    releaseUnpostedFiles(db, now - KEPT_UNUSED)
    db.run(`UPDATE resource_file SET unused_since = NULL WHERE unused_since IS NOT NULL AND ${isUsed}`)
    db.run(`UPDATE resource_file SET unused_since = ? WHERE unused_since IS NULL AND NOT ${isUsed}`, now)
    db.run('DELETE FROM resource_file WHERE unused_since <= ?', now - KEPT_UNUSED)
    db.run('DELETE FROM document_pages WHERE hash NOT IN (SELECT hash FROM resource_file)')
    db.run(
      `DELETE FROM file_variant
       WHERE source_hash NOT IN (SELECT hash FROM resource_file UNION SELECT hash FROM file_variant)`,
    )
  })
}

/** What was uploaded for a post or a banner and never saved has been unused all along. */
function releaseUnpostedFiles(db: Store, uploadedBefore: number): void {
  const unposted = `SELECT file_id FROM base_file JOIN resource_file ON id = file_id
    WHERE base_type IN ('FILE_GROUP', 'PUBLISHER_BANNER') AND created_at <= ?
      AND NOT EXISTS (SELECT 1 FROM post_attachment WHERE file_id = resource_file.id)
      AND NOT EXISTS (SELECT 1 FROM profile WHERE banner_id = resource_file.id)`
  db.run(`UPDATE resource_file SET unused_since = created_at WHERE id IN (${unposted})`, uploadedBefore)
  db.run(`DELETE FROM base_file WHERE file_id IN (${unposted})`, uploadedBefore)
}
