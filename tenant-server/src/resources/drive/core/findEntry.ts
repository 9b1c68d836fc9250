import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { selectEntries } from './rows.ts'

/** An entry by its own id or by its object's: callers send both. It asks for no right. */
export function findEntry(db: Store, id: string, { evenDeleted = false } = {}): Entry | undefined {
  const entry =
    selectEntries(db, 'entry.id = ?', id)[0] ??
    selectEntries(db, 'entry.object_id = ? AND entry.link_to IS NULL ORDER BY entry.deleted LIMIT 1', id)[0]
  return entry?.deleted && !evenDeleted ? undefined : entry
}

/** What a link points at; any other entry itself. */
export function realEntry(db: Store, entry: Entry): Entry {
  // A link is dropped with its target.
  return entry.linkTo ? findEntry(db, entry.linkTo, { evenDeleted: true })! : entry
}
