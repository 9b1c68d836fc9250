import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'
import { selectEntries } from './rows.ts'

/** All that lies in a folder, pack, unit or assignment, in its author's order. Who reads the one reads these. */
export function listChildren(db: Store, container: Entry): Entry[] {
  return selectEntries(
    db,
    'entry.parent_id = ? AND entry.deleted = 0 ORDER BY entry.sort_seq, entry.rowid',
    container.linkTo ?? container.id,
  )
}
