import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'

/** The name, with a number if something in the folder has it already: a copy must be told from its original. */
export function freeName(db: Store, folder: Entry, name: string): string {
  const [, stem, extension] = /^(.+?)(\.\w{1,5})?$/s.exec(name) ?? ['', name, '']
  const isTaken = (wanted: string) =>
    db.one('SELECT 1 FROM drive_entry WHERE parent_id = ? AND deleted = 0 AND name = ?', folder.id, wanted)
  let free = name
  for (let number = 2; isTaken(free); number++) free = `${stem} (${number})${extension ?? ''}`
  return free
}
