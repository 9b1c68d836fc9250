import type { Store } from '../../store/Store.ts'
import { copyInTurns, usedFirst } from './copyEntries.ts'
import type { Copies } from './core/copyEntry.ts'
import type { Actor, Entry } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { takeHome } from './core/giveBack.ts'
import { listMembers, setMembers } from './core/members.ts'
import { putInto } from './core/moveEntry.ts'
import { removeEntry } from './core/removeEntry.ts'
import { subtreeOf } from './core/tree.ts'
import { worksOf } from './core/workOfColleagues.ts'
import { uninviteFromAll } from './invitations.ts'

/** Names the members of a shared folder anew. Who leaves takes their own work along, and the others keep copies. */
export async function changeMembers(actor: Actor, folder: Entry, userIds: readonly string[]): Promise<void> {
  const { db } = actor
  const before = listMembers(db, folder).map(({ userId }) => userId)
  const leavers = new Set(before.filter((id) => id !== folder.authorId && !userIds.includes(id)))
  const made: Copies = new Map()
  const works = usedFirst(worksOf(db, folder, leavers))
  const taken = JSON.stringify(works.flatMap((work) => subtreeOf(db, work)).map(({ id }) => id))
  // Whatever ends this, the server too, they keep the way to what is still there, and the same change goes on with it.
  for (const work of works) await leaveCopy(actor, work, made, taken)
  setMembers(db, folder, userIds)
  for (const leaver of leavers) uninviteFromAll(db, folder, leaver)
}

/** Puts a copy into the place of a work, which goes home as all whose ids are `taken`. */
async function leaveCopy(actor: Actor, work: Entry, made: Copies, taken: string): Promise<void> {
  const { db } = actor
  const place = findEntry(db, work.parentId!)
  const isThere = () => !!place && findEntry(db, work.id)?.parentId === place.id
  if (!place || !isThere()) return
  keepLinks(db, work, made)
  const terms = { trustedSource: true, trustedParent: place, made }
  await copyInTurns(actor, [work], terms, ([copy]) =>
    db.together(() => {
      // Its author may have taken it out meanwhile.
      if (!isThere()) return removeEntry(actor, copy!, { trusted: true })
      const { id } = putInto(actor, copy!, place)
      db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', work.sortSeq, id)
      relink(db, work, made, taken)
      takeHome(actor, work)
    }),
  )
}

/** What a work links in the same shared folder its copy links, too. */
function keepLinks(db: Store, work: Entry, made: Copies): void {
  for (const { linkTo } of subtreeOf(db, work)) {
    const target = linkTo ? findEntry(db, linkTo) : undefined
    if (target?.rootId === work.rootId && !made.has(target.objectId)) made.set(target.objectId, target.objectId)
  }
}

/** What stays in the shared folder and links a work or a part of it goes on with the copy. */
function relink(db: Store, work: Entry, made: Copies, taken: string): void {
  const sql = `UPDATE drive_entry SET link_to = ?
    WHERE link_to = ? AND root_id = ? AND id NOT IN (SELECT value FROM json_each(?))`
  for (const { id, objectId, linkTo } of subtreeOf(db, work)) {
    const copy = linkTo ? undefined : findEntry(db, made.get(objectId) ?? '')
    if (copy) db.run(sql, copy.id, id, work.rootId, taken)
  }
}
