import { findUser } from '../../../auth/users.ts'
import type { Store } from '../../../store/Store.ts'
import { addEntry } from './addEntry.ts'
import { type Actor, type Entry, isContainer, isFolder } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { insertLink } from './linkEntry.ts'
import { listChildren } from './listChildren.ts'
import { putInto } from './moveEntry.ts'
import { isOpenToColleagues } from './readersOf.ts'
import { rootOf } from './rootOf.ts'
import { selectEntries } from './rows.ts'
import { ancestorsOf } from './tree.ts'

/** Before an entry of a shared folder goes: what these have made of it and all below it returns to their own drives. */
export function giveBack(actor: Actor, entry: Entry, authorIds: ReadonlySet<string>): void {
  if (authorIds.size === 0) return
  const homes: Homes = new Map()
  for (const work of worksOf(actor.db, entry, authorIds)) {
    const place = takeHome(actor, work, homes)
    if (work.id !== entry.id) leaveLink(actor, work, place)
  }
}

/** What these have made, the folders around it aside. What was made in somebody else's pack stands before the pack. */
export function worksOf(db: Store, top: Entry, authorIds: ReadonlySet<string>): Entry[] {
  const visit = (one: Entry, packer?: string | null): Entry[] => {
    if (one.linkTo) return []
    // A unit is a part of its course, whoever has added it.
    const isPart = isFolder(one) || one.objectType === 'UNIT'
    const members = isContainer(one) ? listChildren(db, one) : []
    const inner = members.flatMap((member) => visit(member, isPart ? packer : one.authorId))
    // The author of a product has the original.
    const isOwn = !isPart && one.fromProduct === null && one.authorId !== packer
    const isTheirs = isOwn && !!one.authorId && authorIds.has(one.authorId)
    return isTheirs ? [...inner, one] : inner
  }
  return visit(top)
}

/** By author and place, the folder to which works go: finding it takes long, and hundreds may have lain side by side. */
type Homes = Map<string, Entry>

/** Moves a work into its author's drive, into folders of the same names. Answers with the place that it has left. */
export function takeHome(actor: Actor, work: Entry, homes: Homes = new Map()): Entry {
  const { db } = actor
  const author = { ...actor, user: findUser(db, work.authorId!)! }
  const place = findEntry(db, work.parentId!)!
  const key = `${work.authorId} ${place.id}`
  const home = homes.get(key) ?? homeFor(author, place)
  homes.set(key, home)
  putInto(author, work, home)
  return place
}

function homeFor(author: Actor, place: Entry): Entry {
  const folders = [...ancestorsOf(author.db, place), place].filter(isFolder)
  return folders.reduce((parent, { name }) => ownFolder(author, parent, name), rootOf(author))
}

/** A pack goes on showing what has left it, at the same position. */
export function leaveLink(actor: Actor, work: Entry, pack: Entry): void {
  if (isFolder(pack)) return
  const { id } = insertLink(actor, work, pack)
  actor.db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', work.sortSeq, id)
}

function ownFolder(author: Actor, parent: Entry, name: string): Entry {
  const { db } = author
  const clause = "entry.parent_id = ? AND entry.deleted = 0 AND entry.object_type = 'CATEGORY' AND entry.name = ?"
  const known = selectEntries(db, clause, parent.id, name).find((folder) => !isOpenToColleagues(db, folder))
  return known ?? addEntry(author, { objectType: 'CATEGORY', name, trustedParent: parent })
}
