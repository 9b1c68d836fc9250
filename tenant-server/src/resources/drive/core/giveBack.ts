import { findUser } from '../../../auth/users.ts'
import type { Store } from '../../../store/Store.ts'
import { addEntry } from './addEntry.ts'
import { copyEntry } from './copyEntry.ts'
import { type Actor, type Entry, isFolder } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { listChildren } from './listChildren.ts'
import { isMember, listMembers, setMembers } from './members.ts'
import { putInto } from './moveEntry.ts'
import { isOpenToColleagues } from './readersOf.ts'
import { rootOf } from './rootOf.ts'
import { selectEntries } from './rows.ts'
import { subtreeOf } from './tree.ts'

/**
 * Puts what somebody has made in a shared folder back into their own drive, in a folder of the shared one's name. With
 * `leaveCopies` the shared folder keeps copies. Answers with what has moved.
 */
export function giveBack(actor: Actor, entry: Entry, authorId: string, { leaveCopies = false } = {}): Entry[] {
  const { db } = actor
  const author = { ...actor, user: findUser(db, authorId)! }
  const own = wholesOf(db, entry, authorId)
  if (own.length === 0) return []
  const folder = ownFolder(author, findEntry(db, entry.rootId)!.name)
  for (const one of own) {
    const place = findEntry(db, one.parentId!)!
    putInto(author, one, folder)
    if (leaveCopies) copyEntry(actor, findEntry(db, one.id)!, { trustedSource: true, trustedParent: place })
  }
  return own
}

/** Names the members of a shared folder anew. Who leaves takes their own work along, and the others keep copies. */
export function changeMembers(actor: Actor, folder: Entry, userIds: readonly string[]): void {
  const { db } = actor
  db.together(() => {
    const before = listMembers(db, folder)
    setMembers(db, folder, userIds)
    for (const { userId } of before) {
      if (!isMember(db, folder.id, userId)) giveBack(actor, folder, userId, { leaveCopies: true })
    }
  })
}

/** The topmost entries that are the author's with all that they hold. A pack counts as one work, an empty folder as none. */
function wholesOf(db: Store, entry: Entry, authorId: string): Entry[] {
  if (!isFolder(entry)) return entry.authorId === authorId ? [entry] : []
  const all = subtreeOf(db, entry)
  const isWhole = all.every((one) => one.linkTo || one.authorId === authorId) && !all.every(isFolder)
  if (isWhole && entry.id !== entry.rootId) return [entry]
  return listChildren(db, entry).flatMap((child) => wholesOf(db, child, authorId))
}

function ownFolder(author: Actor, name: string): Entry {
  const { db } = author
  const clause = "entry.parent_id = ? AND entry.deleted = 0 AND entry.object_type = 'CATEGORY' AND entry.name = ?"
  const known = selectEntries(db, clause, rootOf(author).id, name)[0]
  return known && !isOpenToColleagues(db, known) ? known : addEntry(author, { objectType: 'CATEGORY', name })
}
