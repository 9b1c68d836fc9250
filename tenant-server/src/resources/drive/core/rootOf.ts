import type { Actor, Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { insertEntry } from './rows.ts'

/** The top folder of the user's own drive. Whoever needs it for the first time gets one. */
export function rootOf({ db, user, now, newId }: Actor): Entry {
  const known = db.value<string>('SELECT root_id FROM drive WHERE account_id = ?', user.id)
  if (known) return findEntry(db, known)!
  const id = newId()
  return db.together(() => {
    db.run('INSERT INTO drive (account_id, root_id) VALUES (?, ?)', user.id, id)
    return insertEntry(db, {
      id,
      parentId: null,
      rootId: id,
      place: 'user_drive',
      ownerId: user.id,
      authorId: user.id,
      objectType: 'CATEGORY',
      objectId: id,
      name: 'drive.tree.nodeNames.orVantaDrive',
      createdAt: now,
    })
  })
}
