import { uninvite } from '../invitations.ts'
import type { Actor, Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { listChildren } from './listChildren.ts'
import { putInto } from './moveEntry.ts'
import { selectEntries } from './rows.ts'
import { idsBelow, subtreeOf } from './tree.ts'
import { updateEntry } from './updateEntry.ts'

/** Before an entry goes: what is linked from elsewhere, of it and all below it, moves to the place of its first link. */
export function leaveToLinks(actor: Actor, entry: Entry): void {
  const { db } = actor
  const ids = idsBelow(db, entry)
  const links = new Map<string, Entry>()
  const clause = 'entry.deleted = 0 AND entry.link_to IN (SELECT value FROM json_each(?)) ORDER BY entry.rowid DESC'
  for (const link of selectEntries(db, clause, JSON.stringify(ids))) {
    if (!ids.includes(link.id)) links.set(link.linkTo!, link)
  }
  const visit = (one: Entry) => {
    const link = one.linkTo ? undefined : links.get(one.id)
    if (!link) return listChildren(db, one).forEach(visit)
    db.run('DELETE FROM drive_entry WHERE id = ?', link.id)
    putInto(actor, one, findEntry(db, link.parentId!)!)
    db.run('UPDATE drive_entry SET sort_seq = ? WHERE id = ?', link.sortSeq, one.id)
    // To everybody else it is deleted, and its author couldn't end there what they have opened.
    for (const part of subtreeOf(db, one)) {
      uninvite(db, part)
      updateEntry(actor, part, { sharing: 'PRIVATE', openCollaboration: false })
    }
  }
  if (links.size > 0 && !entry.linkTo) visit(entry)
}
