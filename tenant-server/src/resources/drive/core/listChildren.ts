import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { selectEntries } from './rows.ts'

/** The same one by one, each as it is when its turn comes: a large folder may change meanwhile. */
export function* eachChild(db: Store, container: Entry): Generator<Entry> {
  const sql = 'SELECT id FROM drive_entry WHERE parent_id = ? AND deleted = 0 ORDER BY sort_seq, rowid'
  for (const id of db.values<string>(sql, container.linkTo ?? container.id)) {
    const child = findEntry(db, id)
    if (child) yield child
  }
}

/** All that lies in a folder, pack, unit or assignment, in its author's order. Who reads the one reads these. */
export function listChildren(db: Store, container: Entry): Entry[] {
  return selectEntries(
    db,
    'entry.parent_id = ? AND entry.deleted = 0 ORDER BY entry.sort_seq, entry.rowid',
    container.linkTo ?? container.id,
  )
}
