import { nameKey } from '#foundation/locale/nameKey.ts'
import { findFreeNumber } from '../../../store/findFreeNumber.ts'
import type { Store } from '../../../store/Store.ts'
import type { Entry } from './Entry.ts'

/** The name, with a number if something in the folder has it already: a copy must be told from its original. */
export function freeName(db: Store, folder: Entry, name: string): string {
  const [, stem = name, extension = ''] = /^(.+?)(\.\w{1,5})?$/s.exec(name) ?? []
  // By the index that sorts names, for a folder may hold thousands.
  const sql = `SELECT 1 FROM drive_entry
    WHERE parent_id = ? AND deleted = 0 AND is_folder IN (0, 1) AND sort_name = ? AND name = ?`
  const isTaken = (wanted: string) => db.one(sql, folder.id, nameKey(wanted), wanted)
  if (!isTaken(name)) return name
  // The copy of a copy is the next one of their original.
  const original = stem.replace(/ \(\d+\)$/, '')
  const first = isTaken(original + extension) ? original : stem
  const numbered = (number: number) => (number === 1 ? first : `${first} (${number})`) + extension
  return numbered(findFreeNumber((number) => Boolean(isTaken(numbered(number)))))
}
