import { refusal } from '../../../http/refusal.ts'
import { checkFits, checkProtected, findParent, locate } from './destination.ts'
import type { Actor, Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { requireRight } from './rightsOf.ts'
import { checkOutside, idsBelow } from './tree.ts'
import { workOfColleagues } from './workOfColleagues.ts'

/** Puts an entry into another folder, by default the user's root. It takes the rights of its new place. */
export function moveEntry(actor: Actor, source: string | Entry, folderId?: string | null): Entry {
  const { db } = actor
  return db.together(() => {
    const entry = requireRight(actor, source, 'move')
    // Only a destination outside every tree has no parent.
    const parent = findParent(actor, { folderId })!
    const isShelf = entry.place === 'user_community'
    const isWhole = !entry.linkTo && entry.objectType !== 'MICRO_COMMUNITY'
    // Homework takes copies, which no later change in the drive reaches.
    if (!isWhole || parent.place === null || (isShelf && parent.place !== entry.place)) {
      throw refusal(400, 'error.drive.folder.invalid')
    }
    checkOutside(db, parent, entry)
    if (!isShelf) checkFits(db, parent, entry)
    checkProtected(db, parent, entry)
    // Its author would have it nowhere.
    if (parent.rootId !== entry.rootId && workOfColleagues(actor, entry).length > 0) {
      throw refusal(400, 'error.drive.item.move.colleague')
    }
    return putInto(actor, entry, parent)
  })
}

/** The move alone, for callers that have checked it. */
export function putInto(actor: Actor, entry: Entry, parent: Entry): Entry {
  const { db } = actor
  const { rootId, place, ownerId, sortSeq } = locate(actor, entry.id, parent)
  db.run(
    'UPDATE drive_entry SET parent_id = ?, sort_seq = ?, shelf_id = ? WHERE id = ?',
    parent.id,
    sortSeq,
    entry.place === 'user_community' ? parent.id : entry.shelfId,
    entry.id,
  )
  if (rootId !== entry.rootId) {
    const ids = JSON.stringify(idsBelow(db, entry))
    const sql =
      'UPDATE drive_entry SET root_id = ?, place = ?, owner_id = ? WHERE id IN (SELECT value FROM json_each(?))'
    db.run(sql, rootId, place, ownerId, ids)
  }
  return findEntry(db, entry.id)!
}
