import { refusal } from '../../../http/refusal.ts'
import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { selectEntries } from './rows.ts'

/** What a folder and all above it are, from the top down, by the folder's id. */
export type Ways = Map<string | null, Entry[]>

/**
 * The entries that it lies in, from the top down. Whoever asks for many keeps the `ways` between them, so that each folder is
 * read once: it may have long notes, and a thousand entries below it.
 */
export function ancestorsOf(db: Store, { parentId }: Pick<Entry, 'parentId'>, ways: Ways = new Map()): Entry[] {
  const known = ways.get(parentId)
  if (known) return known
  const parent = parentId ? findEntry(db, parentId) : undefined
  const way = parent ? [...ancestorsOf(db, parent, ways), parent] : []
  ways.set(parentId, way)
  return way
}

/** Each of these once, without what lies in another of them: a search can list a folder beside its own items. */
export function topsOf(db: Store, entries: readonly Entry[]): Entry[] {
  const chosen = new Map(entries.map((entry) => [entry.id, entry]))
  const ways: Ways = new Map()
  return [...chosen.values()].filter((entry) => !ancestorsOf(db, entry, ways).some(({ id }) => chosen.has(id)))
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
  return db.values<string>(BELOW, entry.id)
}

/** The authors of what is protected on the way up from an entry. */
type Guards = ReadonlySet<string | null>

export interface Holder {
  entry: Entry
  /** Whether who has or shares it has or shares the entry, too: nobody opens what somebody else has protected in it. */
  isOpener: boolean
}

const isOpener = ({ authorId }: Entry, guards: Guards) => [...guards].every((guard) => guard === authorId)
const guardsAbove = (entry: Entry, guards: Guards) => (entry.protected ? new Set([...guards, entry.authorId]) : guards)

/** An entry and all that hold it, as a member of their own or by a link, however far up. It leaves out `known` ones. */
export function withHolders(db: Store, entry: Entry, known: ReadonlySet<string> = new Set()): Holder[] {
  const found = new Map<string, Holder & { guards: Guards }>()
  const add = (holder: Entry, guards: Guards) => {
    if (found.has(holder.id) || known.has(holder.id)) return
    found.set(holder.id, { entry: holder, guards, isOpener: isOpener(holder, guards) })
  }
  found.set(entry.id, { entry, guards: new Set(), isOpener: true })
  for (const { entry: one, guards } of found.values()) {
    const above = guardsAbove(one, guards)
    const isNew = one.parentId && !found.has(one.parentId) && !known.has(one.parentId)
    const parent = isNew ? findEntry(db, one.parentId!) : undefined
    if (parent) add(parent, above)
    // Who has linked it was let in to itself.
    for (const link of selectEntries(db, 'entry.link_to = ?', one.id)) add(link, guards)
  }
  return [...found.values()]
}

/** Whether all staff find an entry by itself or by a folder `above` it. */
export function isSharedWithSchool(entry: Entry, above: readonly Entry[]): boolean {
  let guards: Guards = new Set()
  return [entry, ...above.toReversed()].some((holder) => {
    const isShared = holder.sharing === 'EVERYONE' && isOpener(holder, guards)
    guards = guardsAbove(holder, guards)
    return isShared
  })
}

const MEMBERS = `WITH RECURSIVE below (id) AS (
    SELECT ? UNION SELECT coalesce(child.link_to, child.id)
    FROM below JOIN drive_entry child ON child.parent_id = below.id AND child.deleted = 0
  ) SELECT id FROM below`

/** An entry and all that it holds, with links followed to their targets. */
export function withMembers(db: Store, entry: Entry): Entry[] {
  return selectEntries(db, `entry.id IN (${MEMBERS})`, entry.linkTo ?? entry.id)
}

/** Those of them that are protected. */
export function protectedIn(db: Store, entry: Entry): Entry[] {
  return selectEntries(db, `entry.protected AND entry.id IN (${MEMBERS})`, entry.linkTo ?? entry.id)
}

const IS_BOUGHT = `from_product IS NOT NULL AND NOT EXISTS (
    SELECT 1 FROM product WHERE product.id = from_product AND price_type = 'FREE'
      AND NOT (protected AND drive_entry.author_id IS product.author_id))`

/** Whether an entry is of the marketplace, and not every colleague can take it there and change it. */
export function isBought(db: Store, { id }: Entry): boolean {
  return db.one(`SELECT 1 FROM drive_entry WHERE id = ? AND ${IS_BOUGHT}`, id) !== undefined
}

/** Whether it is or holds something that is. */
export function holdsBought(db: Store, entry: Entry): boolean {
  const sql = `SELECT 1 FROM drive_entry WHERE id IN (${MEMBERS}) AND ${IS_BOUGHT}`
  return db.one(sql, entry.linkTo ?? entry.id) !== undefined
}

/** Nothing comes to lie in itself, by way of links either. It asks for ids alone, as a thousand entries may move at once. */
export function checkOutside(db: Store, container: Entry, entry: Entry): void {
  const sql = `WITH RECURSIVE holder (id) AS (
      SELECT ?
      UNION SELECT parent_id FROM holder CROSS JOIN drive_entry USING (id) WHERE parent_id IS NOT NULL
      UNION SELECT link.id FROM holder CROSS JOIN drive_entry link ON link.link_to = holder.id
    ) SELECT 1 FROM holder WHERE id = ?`
  if (db.one(sql, container.id, entry.linkTo ?? entry.id)) throw refusal(400, 'error.drive.item.move.into.itself')
}
