import type { Heir, LeftFolder } from '../../../contract/setup.ts'
import { COLLEAGUES } from '../../auth/namesakes.ts'
import { HELD_PERMISSIONS } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'

const SHARED = 'root_id IN (SELECT entry_id FROM drive_member)'

/**
 * What somebody has in shared folders goes to a colleague when their account ends: in each to the chosen one, else to the one
 * who is proposed. Their own drive goes to nobody.
 */
export function handOver(db: Store, leaverId: string, chosen: readonly Heir[] = []): void {
  db.together(() => {
    for (const { id, heirs, proposed } of listLeftFolders(db, leaverId)) {
      const choice = chosen.find(({ folderId }) => folderId === id)?.userId
      const heir = heirs.find((one) => one.id === choice)?.id ?? proposed
      if (!heir) continue
      db.run('INSERT OR IGNORE INTO drive_member (entry_id, account_id) VALUES (?, ?)', id, heir)
      for (const column of ['author_id', 'owner_id'])
        db.run(`UPDATE drive_entry SET ${column} = ? WHERE root_id = ? AND ${column} = ?`, heir, id, leaverId)
    }
  })
}

/** When the server starts: accounts may have been closed by a version that asked for no heir. */
export function handOverAll(db: Store): void {
  const sql = `SELECT id FROM account WHERE type = 'STAFF' AND NOT is_active
    AND id IN (SELECT author_id FROM drive_entry WHERE ${SHARED})`
  for (const id of db.values<string>(sql)) handOver(db, id)
}

/** The shared folders that somebody has made or put something into. One that nobody else belongs to is as good as private. */
export function listLeftFolders(db: Store, leaverId: string): LeftFolder[] {
  const sql = `SELECT id, name, author_id AS makerId FROM drive_entry
    WHERE id IN (SELECT root_id FROM drive_entry WHERE ${SHARED} AND author_id = ? AND deleted = 0) AND deleted = 0
      AND id IN (SELECT entry_id FROM drive_member WHERE account_id <> ?)
    ORDER BY sort_name`
  const folders = db.all<{ id: string; name: string; makerId: string | null }>(sql, leaverId, leaverId)
  return folders.map(({ id, name, makerId }) => {
    const ranked = makerId === leaverId ? findKeepers(db, id, leaverId) : findMembers(db, id, leaverId, makerId)
    return { id, name, proposed: ranked.find(({ rank }) => rank === 1)?.id, heirs: ranked.map(toNamed) }
  })
}

type Ranked = { id: string; name: string; rank: number }

const toNamed = ({ id, name }: Ranked) => ({ id, name })

/** A folder goes to somebody who may make such folders: at best to the member who has put most into it, else to an administrator. */
function findKeepers(db: Store, folderId: string, leaverId: string): Ranked[] {
  const may = (code: string) => `'${code}' IN (${HELD_PERMISSIONS})`
  return db.all(
    `WITH ${COLLEAGUES}, member AS (
       SELECT account_id AS id,
         (SELECT count(*) FROM drive_entry WHERE root_id = entry_id AND author_id = account_id) AS works
       FROM drive_member WHERE entry_id = ?)
     SELECT id, name,
       row_number() OVER (ORDER BY works DESC NULLS LAST, ${may('USER_MANAGE')} DESC, name_key(name)) AS rank
     FROM account JOIN colleague USING (id) LEFT JOIN member USING (id)
     WHERE is_active AND id <> ? AND ${may('MICRO_COMMUNITY_MANAGE')}
     ORDER BY name_key(last_name), name_key(first_name)`,
    ...[folderId, leaverId],
  )
}

/** What lies in a colleague's folder stays among its members, at best with that colleague. */
function findMembers(db: Store, folderId: string, leaverId: string, makerId: string | null): Ranked[] {
  return db.all(
    `WITH ${COLLEAGUES}
     SELECT id, name, row_number() OVER (ORDER BY id IS ? DESC, name_key(name)) AS rank
     FROM account JOIN colleague USING (id)
     WHERE is_active AND id <> ? AND id IN (SELECT account_id FROM drive_member WHERE entry_id = ?)
     ORDER BY name_key(last_name), name_key(first_name)`,
    ...[makerId, leaverId, folderId],
  )
}
