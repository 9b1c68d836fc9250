/*
 * Keeps who belongs to a shared folder as rows of drive_member, under the id of the top folder. A
 * new folder gets its list by the same replacement as later changes, and rights checks look up a
 * single row.
 */
import { COLLEAGUES } from '../../../auth/namesakes.ts'
import type { Store } from '../../../store/Store.ts'
import type { Actor, Entry } from './Entry.ts'
import { insertEntry } from './rows.ts'

/** A folder at the top of a tree of its own, with its maker as the first member. */
export function addSharedFolder({ db, user, now, newId }: Actor, name: string): Entry {
  // Made before the insert, as the row names itself as its own root and object.
  const id = newId()
  return db.together(() => {
    const folder = insertEntry(db, {
      id,
      parentId: null,
      rootId: id,
      place: 'shared_category',
      ownerId: user.id,
      authorId: user.id,
      objectType: 'MICRO_COMMUNITY',
      objectId: id,
      name,
      createdAt: now,
    })
    // The empty list still enters the maker, whom setMembers adds from authorId.
    setMembers(db, folder, [])
    return folder
  })
}

/** Replaces the members by the staff among these. The maker always stays. */
export function setMembers(db: Store, folder: Entry, userIds: readonly string[]): void {
  db.together(() => {
    db.run('DELETE FROM drive_member WHERE entry_id = ?', folder.id)
    // IN takes a repeated id once, so a maker who is also in userIds gets one row.
    db.run(
      `INSERT INTO drive_member (entry_id, account_id)
       SELECT ?, id FROM account WHERE type = 'STAFF' AND id IN (SELECT value FROM json_each(?))`,
      folder.id,
      JSON.stringify([folder.authorId, ...userIds]),
    )
  })
}

/**
 * The inner join leaves out members without a colleague row.
 */
export function listMembers(db: Store, folder: Entry) {
  return db.all<{ userId: string; personId: string; name: string }>(
    `WITH ${COLLEAGUES}
     SELECT id AS userId, id AS personId, name FROM drive_member JOIN account ON id = account_id JOIN colleague USING (id)
     WHERE entry_id = ? ORDER BY name_key(last_name), name_key(first_name)`,
    folder.id,
  )
}

/**
 * For an entry further down, pass its rootId: its own id has no rows here.
 */
export function isMember(db: Store, folderId: string, accountId: string): boolean {
  return !!db.one('SELECT 1 FROM drive_member WHERE entry_id = ? AND account_id = ?', folderId, accountId)
}
