import { refusal } from '../../../http/refusal.ts'
import { leaveToTrackers } from '../../assignments/assignmentKind.ts'
import { kinds } from '../kinds.ts'
import { type Actor, COMMUNITY_ID, type Entry, isContainer } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { giveBack } from './giveBack.ts'
import { leaveToLinks } from './leaveToLinks.ts'
import { keepRemains } from './restoreEntry.ts'
import { requireRight } from './rightsOf.ts'
import { subtreeOf } from './tree.ts'
import { workOfColleagues } from './workOfColleagues.ts'

interface RemoveOptions {
  trusted?: boolean
  /** Nobody can have it back: its owner's account goes. */
  isForGood?: boolean
}

/**
 * Deletes an entry with all below it; of a link, only the link. What a course, pack or assignment elsewhere links stays
 * there, a class keeps what it has got with an assignment, and what colleagues have made of it in a shared folder goes back
 * to them. With `trusted` the server clears up on its own account, and no right is asked.
 */
export function removeEntry(
  actor: Actor,
  entry: Entry,
  { trusted = false, isForGood = false }: RemoveOptions = {},
): void {
  const { db } = actor
  if (!trusted) requireRight(actor, entry, 'move')
  db.together(() => {
    giveBack(actor, entry)
    const hasLeft = () => findEntry(db, entry.id)?.parentId !== entry.parentId
    if (hasLeft()) return
    const held = subtreeOf(db, entry)
    leaveToLinks(actor, entry)
    if (hasLeft()) return
    const before = subtreeOf(db, entry)
    for (const one of before) if (!one.linkTo) kinds()[one.objectType]?.willRemove?.(actor, one)
    if (!trusted || isForGood)
      for (const one of before) if (!one.linkTo && !isPublished(one)) leaveToTrackers(actor, one)
    if (hasLeft()) return
    const all = subtreeOf(db, entry).filter(({ deleted }) => !deleted)
    const real = all.filter(({ linkTo }) => !linkTo)
    if (real.some(isPublished)) throw refusal(400, 'drive.item.delete.denied.published')
    for (const one of real) {
      kinds()[one.objectType]?.isGoing?.(actor, one)
      if (!isForGood)
        keepRemains(actor, one, isContainer(one) ? held.filter((member) => member.parentId === one.id) : [])
    }
    for (const { id, linkTo } of all) if (linkTo) db.run('DELETE FROM drive_entry WHERE id = ?', id)
    for (const { id } of real) {
      db.run(
        `UPDATE drive_entry SET deleted = 1, sharing = 'PRIVATE', shelf_id = NULL, updated_at = ? WHERE id = ?`,
        actor.now,
        id,
      )
      db.run('DELETE FROM drive_entry WHERE link_to = ?', id)
      db.run('DELETE FROM drive_file WHERE entry_id = ?', id)
      // What a folder of the community listed is its authors', and stays shared.
      db.run('UPDATE drive_entry SET shelf_id = ? WHERE shelf_id = ?', COMMUNITY_ID, id)
    }
    for (const gone of real) kinds()[gone.objectType]?.remove(actor, gone)
  })
}

/** What is lost once an entry is deleted: all below it but what goes back to colleagues. */
export function findLosses(actor: Actor, entry: Entry): Entry[] {
  const { db } = actor
  const works = workOfColleagues(actor, entry).flatMap((work) => subtreeOf(db, work))
  const kept = new Set(works.map(({ id }) => id))
  return subtreeOf(db, entry).filter(({ id }) => !kept.has(id))
}

const isPublished = ({ productId, revoked }: Entry) => productId !== null && !revoked
