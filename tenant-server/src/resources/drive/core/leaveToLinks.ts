import type { Store } from '../../../store/Store.ts'
import { takeFromPosts } from '../../feed/records.ts'
import { uninvite } from '../invitations.ts'
import { type Actor, type Entry, isFolder } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { listChildren } from './listChildren.ts'
import { putInto } from './moveEntry.ts'
import { rightsOf } from './rightsOf.ts'
import { selectEntries } from './rows.ts'
import { ancestorsOf, idsBelow, subtreeOf } from './tree.ts'
import { updateEntry } from './updateEntry.ts'

/** Before an entry goes: what is linked from elsewhere, of it and all below it, moves to the place of its first link. */
export function leaveToLinks(actor: Actor, entry: Entry): void {
  const { db } = actor
  const links = findLinks(db, entry)
  const visit = (one: Entry) => {
    const link = one.linkTo ? undefined : links.get(one.id)
    if (!link) return listChildren(db, one).forEach(visit)
    db.run('DELETE FROM drive_entry WHERE id = ?', link.id)
    putInto(actor, one, findEntry(db, link.parentId!)!)
    db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', link.sortSeq, one.id)
    // To everybody else it is deleted, and its author couldn't end there what they have opened.
    for (const part of subtreeOf(db, one)) {
      uninvite(db, part)
      takeFromPosts(actor, part.objectId)
      updateEntry(actor, part, { sharing: 'PRIVATE', openCollaboration: false })
    }
  }
  if (links.size > 0) visit(entry)
}

/** The names of the packs, courses and assignments that keep what they hold of these once they are deleted. */
export function listKeepers(actor: Actor, entries: readonly Entry[]): string[] {
  const { db } = actor
  const links = entries.flatMap((entry) => [...findLinks(db, entry).values()])
  const keepers = links.flatMap((link) => ancestorsOf(db, link).find((one) => !isFolder(one)) ?? [])
  return [...new Set(keepers.filter((one) => rightsOf(actor, one).read).map(({ name }) => name))]
}

/** The first link from elsewhere to an entry and to each below it, by what it points at. */
function findLinks(db: Store, entry: Entry): Map<string, Entry> {
  const ids = entry.linkTo ? [] : idsBelow(db, entry)
  const clause = 'entry.deleted = 0 AND entry.link_to IN (SELECT value FROM json_each(?)) ORDER BY entry.rowid DESC'
  const links = selectEntries(db, clause, JSON.stringify(ids)).filter(({ id }) => !ids.includes(id))
  return new Map(links.map((link) => [link.linkTo!, link]))
}
