import { findUser } from '../../../auth/users.ts'
import { addEntry } from './addEntry.ts'
import { type Actor, type Entry, isFolder } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { insertLink } from './linkEntry.ts'
import { putInto } from './moveEntry.ts'
import { isOpenToColleagues } from './readersOf.ts'
import { rootOf } from './rootOf.ts'
import { selectEntries } from './rows.ts'
import { ancestorsOf } from './tree.ts'
import { workOfColleagues } from './workOfColleagues.ts'

/** Before an entry of a shared folder goes: what colleagues have made of it and all below it returns to their own drives. */
export function giveBack(actor: Actor, entry: Entry): void {
  const homes: Homes = new Map()
  for (const work of workOfColleagues(actor, entry)) {
    const place = takeHome(actor, work, homes)
    if (work.id !== entry.id) leaveLink(actor, work, place)
  }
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
