import { refusal } from '../../../http/refusal.ts'
import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { selectEntries } from './rows.ts'

/** The entries that it lies in, from the top down. */
export function ancestorsOf(db: Store, entry: Entry): Entry[] {
  const parent = entry.parentId ? findEntry(db, entry.parentId) : undefined
  return parent ? [...ancestorsOf(db, parent), parent] : []
}

/** Each of these once, without what lies in another of them: a search can list a folder beside its own items. */
export function topsOf(db: Store, entries: readonly Entry[]): Entry[] {
  const chosen = new Map(entries.map((entry) => [entry.id, entry]))
  return [...chosen.values()].filter((entry) => !ancestorsOf(db, entry).some(({ id }) => chosen.has(id)))
}

const BELOW = `WITH RECURSIVE below (id) AS (
    SELECT ? UNION SELECT child.id FROM below JOIN drive_entry child ON child.parent_id = below.id AND child.deleted = 0
  ) SELECT id FROM below`

/** An entry and all below it. Links count as themselves, without what they point at. */
export function subtreeOf(db: Store, entry: Entry): Entry[] {
  return selectEntries(db, `entry.id IN (${BELOW})`, entry.id)
}

/** The same by their ids alone: thousands of long descriptions take long to read. */
export function idsBelow(db: Store, entry: Entry): string[] {
  return db.all<{ id: string }>(BELOW, entry.id).map(({ id }) => id)
}

/** An entry and all that hold it, as a member of their own or by a link, however far up. */
export function withHolders(db: Store, entry: Entry): Entry[] {
  const found = new Map([[entry.id, entry]])
  for (const { id, parentId } of found.values()) {
    const parent = parentId && !found.has(parentId) ? findEntry(db, parentId) : undefined
    if (parent) found.set(parent.id, parent)
    for (const link of selectEntries(db, 'entry.link_to = ?', id)) found.set(link.id, link)
  }
  return [...found.values()]
}

/** An entry and all that it holds, with links followed to their targets. */
export function withMembers(db: Store, entry: Entry): Entry[] {
  return selectEntries(
    db,
    `entry.id IN (
       WITH RECURSIVE below (id) AS (
         SELECT ? UNION SELECT coalesce(child.link_to, child.id)
         FROM below JOIN drive_entry child ON child.parent_id = below.id AND child.deleted = 0
       ) SELECT id FROM below)`,
    entry.linkTo ?? entry.id,
  )
}

/** The products that an entry and all that it holds come from. */
export function productsIn(db: Store, entry: Entry): Pick<Entry, 'fromProduct'>[] {
  return db.all(
    `SELECT DISTINCT from_product AS fromProduct FROM drive_entry WHERE id IN (
       WITH RECURSIVE below (id) AS (
         SELECT ? UNION SELECT coalesce(child.link_to, child.id)
         FROM below JOIN drive_entry child ON child.parent_id = below.id AND child.deleted = 0
       ) SELECT id FROM below)`,
    entry.linkTo ?? entry.id,
  )
}

/** Nothing comes to lie in itself, by way of links either. */
export function checkOutside(db: Store, container: Entry, entry: Entry): void {
  if (withHolders(db, container).some(({ id }) => id === (entry.linkTo ?? entry.id))) {
    throw refusal(400, 'error.drive.item.move.into.itself')
  }
}
