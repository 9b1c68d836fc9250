import type { Store } from '../../store/Store.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'

/**
 * Long enough for a page to save what it has uploaded, and for a user to undo or paste what was cut: also on the Monday after
 * a board or a laptop was left open.
 */
const KEPT_UNUSED = 7 * 24 * 60 * 60_000
/** A post that was begun before the holidays waits on its author's device for 30 days, and then needs its files. */
const KEPT_UNPOSTED = 31 * 24 * 60 * 60_000
/** A school comes to have hundreds of thousands of files. */
const AT_ONCE = 5000

/** Deletes the rows of files that no row of any table has referenced for a week, and what was made from them. */
export async function forgetUnusedFiles(db: Store, now: number): Promise<void> {
  const references = db.all<{ holder: string; field: string }>(
    `SELECT holder.name AS holder, reference."from" AS field
     FROM sqlite_schema AS holder, pragma_foreign_key_list(holder.name) AS reference
     WHERE holder.type = 'table' AND reference."table" = 'resource_file'`,
  )
  const uses = references.map(({ holder, field }) => `id IN (SELECT "${field}" FROM "${holder}")`)
  const isUsed = `(${['is_public', ...uses].join(' OR ')}) IS TRUE`
  releaseUnpostedFiles(db, now - KEPT_UNPOSTED)
  for (let after = ''; ; ) {
    await letOthersPass()
    const sql = 'SELECT max(id) FROM (SELECT id FROM resource_file WHERE id > ? ORDER BY id LIMIT ?)'
    const last = db.value<string | null>(sql, after, AT_ONCE)!
    if (last === null) break
    const some = [after, last]
    db.together(() => {
      const where = 'WHERE id > ? AND id <= ? AND unused_since'
      db.run(`UPDATE resource_file SET unused_since = NULL ${where} IS NOT NULL AND ${isUsed}`, ...some)
      db.run(`UPDATE resource_file SET unused_since = ? ${where} IS NULL AND NOT ${isUsed}`, now, ...some)
      db.run(`DELETE FROM resource_file ${where} <= ?`, ...some, now - KEPT_UNUSED)
    })
    after = last
  }
  db.run('DELETE FROM document_pages WHERE hash NOT IN (SELECT hash FROM resource_file)')
  for (const digit of '0123456789abcdef') {
    await letOthersPass()
    db.run(
      `DELETE FROM file_variant AS made WHERE source_hash GLOB ?
         AND NOT EXISTS (SELECT 1 FROM resource_file WHERE hash = made.source_hash)
         AND NOT EXISTS (SELECT 1 FROM file_variant WHERE hash = made.source_hash)`,
      `${digit}*`,
    )
  }
}

/** What was uploaded for a post or a banner and never saved has been unused all along. */
function releaseUnpostedFiles(db: Store, uploadedBefore: number): void {
  const unposted = `SELECT file_id FROM base_file CROSS JOIN resource_file ON id = file_id
    WHERE base_type IN ('FILE_GROUP', 'PUBLISHER_BANNER') AND created_at <= ?
      AND NOT EXISTS (SELECT 1 FROM post_attachment WHERE file_id = resource_file.id)
      AND NOT EXISTS (SELECT 1 FROM profile WHERE banner_id = resource_file.id)`
  db.together(() => {
    db.run(`UPDATE resource_file SET unused_since = created_at WHERE id IN (${unposted})`, uploadedBefore)
    db.run(`DELETE FROM base_file WHERE file_id IN (${unposted})`, uploadedBefore)
  })
}
