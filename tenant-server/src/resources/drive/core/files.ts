import { mayOpenFile } from '../../files/grounds.ts'
import { findFile } from '../../files/records.ts'
import type { Entry, Reader } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { rightsOf } from './rightsOf.ts'

/**
 * Names the files that an entry uses, so that its readers can load them. Files that the caller may not read already
 * are left out and given back. With `keep` the earlier ones stay, as undoing a removal needs.
 */
export function nameFiles(reader: Reader, entry: Entry, fileIds: Iterable<string>, { keep = false } = {}): string[] {
  const { db } = reader
  const id = entry.linkTo ?? entry.id
  const wanted = new Set(fileIds)
  const used = new Set(db.values<string>('SELECT file_id FROM drive_file WHERE entry_id = ? AND is_cover = 0', id))
  const refused: string[] = []
  db.together(() => {
    for (const fileId of wanted) {
      if (used.has(fileId)) continue
      if (mayUseFile(reader, fileId)) db.run('INSERT INTO drive_file (entry_id, file_id) VALUES (?, ?)', id, fileId)
      else refused.push(fileId)
    }
    for (const fileId of keep ? [] : used) {
      if (wanted.has(fileId)) continue
      db.run('DELETE FROM drive_file WHERE entry_id = ? AND is_cover = 0 AND file_id = ?', id, fileId)
    }
  })
  return refused
}

/** The drive's ground for a download: the file is used by an entry that the caller reads. */
export function mayReadFile(reader: Reader, fileId: string): boolean {
  const { db, user } = reader
  // Over the years a picture comes to lie in thousands of copies. One in the reader's own drive is found without the others.
  const own = `SELECT 1 FROM drive_file CROSS JOIN drive_entry ON id = entry_id
    WHERE file_id = ? AND owner_id = ? AND place IS NOT 'shared_category' AND deleted = 0`
  if (user && db.one(own, fileId, user.id)) return true
  // Of the others, each owner's newest comes first, then their second, and so on: one student may have five thousand, and a
  // class much homework, which nobody owns.
  const sql = `SELECT id FROM drive_entry WHERE deleted = 0 AND id IN (SELECT entry_id FROM drive_file WHERE file_id = ?)
    ORDER BY author_id IS ? DESC,
      row_number() OVER (PARTITION BY owner_id, parent_id IS NULL ORDER BY rowid DESC), owner_id IS NULL`
  const closed = new Set<string>()
  const reads = (id: string) => rightsOf(reader, findEntry(db, id)!, closed).read
  return db.values<string>(sql, fileId, user?.id ?? '').some(reads)
}

/** Whether the caller reads the file on any ground. */
export function mayUseFile({ db, now, user, headers = {} }: Reader, fileId: string): boolean {
  const file = findFile(db, fileId)
  return !!file && mayOpenFile({ db, now, user, headers }, file)
}
