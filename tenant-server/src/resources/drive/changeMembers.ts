import { letOthersPass } from '../../work/letOthersPass.ts'
import { copyInTurns, isLarge, usedFirst } from './copyEntries.ts'
import { type Copies, copyEntry } from './core/copyEntry.ts'
import { type Actor, type Entry, isFolder } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { leaveLink, takeHome, worksOf } from './core/giveBack.ts'
import { listMembers, setMembers } from './core/members.ts'
import { putInto } from './core/moveEntry.ts'

/** Names the members of a shared folder anew. Who leaves takes their own work along, and the others keep copies. */
export async function changeMembers(actor: Actor, folder: Entry, userIds: readonly string[]): Promise<void> {
  const { db } = actor
  const before = listMembers(db, folder).map(({ userId }) => userId)
  const leavers = new Set(before.filter((id) => id !== folder.authorId && !userIds.includes(id)))
  const made: Copies = new Map()
  const handOverAll = async () => {
    // The copy of a protected work names its author, too, and stays.
    const copies = new Set(made.values())
    const works = worksOf(db, folder, leavers).filter(({ objectId }) => !copies.has(objectId))
    for (const work of usedFirst(works)) {
      await letOthersPass()
      await handOver(actor, work, made)
    }
  }
  // Whatever ends this, the server too, they keep the way to what is still there, and the same change goes on with it.
  await handOverAll()
  setMembers(db, folder, userIds)
  try {
    // They may have made more meanwhile.
    await handOverAll()
  } catch (error) {
    setMembers(db, folder, before)
    throw error
  }
}

async function handOver(actor: Actor, work: Entry, made: Copies): Promise<void> {
  const { db } = actor
  const place = findEntry(db, work.parentId!)
  const isThere = () => !!place && findEntry(db, work.id)?.parentId === place.id
  if (!place || !isThere()) return
  const terms = { trustedSource: true, trustedParent: place, made }
  if (isFolder(place) && isLarge(db, work)) {
    return copyInTurns(actor, [work], terms, ([copy]) =>
      db.together(() => {
        if (isThere()) takeHome(actor, work)
        putInto(actor, copy!, place)
      }),
    )
  }
  db.together(() => {
    takeHome(actor, work)
    if (isFolder(place)) copyEntry(actor, findEntry(db, work.id)!, terms)
    else leaveLink(actor, work, place)
  })
}
